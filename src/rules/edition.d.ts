/** For which page a script is built. Set by the build; the few rules that differ name the reason where they read it. */
declare const EDITION: 'portal' | 'phone' | 'production' | 'operational';
