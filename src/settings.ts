/** What differs from one installation of the site to another. */

/** The centre's Firebase project, to which the folder for hosting is uploaded. */
export const cloudProject = 'orvane-english-center';

/**
 * The project's web app, as its console shows it. Key, application id and project number are placeholders until the
 * centre enters its own; on the project's hosting, which tells a page its configuration, they are never used.
 */
export const cloudWebApp = {
  apiKey: 'placeholder-for-the-centres-web-api-key',
  appId: '1:0:web:0',
  authDomain: `${cloudProject}.firebaseapp.com`,
  messagingSenderId: '0',
  storageBucket: `${cloudProject}.firebasestorage.app`,
};

/**
 * The centre's record of a look at its backend, showing that the materials' reference key exists there. Without it the
 * read-only window keeps learners' and parents' screens closed; `operational/start/configuration.ts` says what it holds.
 */
export const keyReferenceProof: object | undefined = undefined;

/** The name under which this machine serves the app. On `localhost` itself the provider would look for its emulators. */
export const localAppHost = 'quilo.localhost';

/** Whether the website shows the provisional campuses and prices until the administrator confirms them. */
export const showsProvisionalFacts: boolean = true;

/** The website and the learners' and parents' portal; each address also answers under a second host name. */
export const publicHosts = ['quilo.example', 'www.quilo.example'] as const;

/** The teachers' and administrators' portal. Sign-ins are kept apart from those of the public address. */
export const staffHosts = ['staff.quilo.example', 'www.staff.quilo.example'] as const;

/** For developers, on their own machine only: `#kho-thu` opens the materials store without signing in. */
export const localTestStore: boolean = false;

/** For developers: the seeded accounts' shared password, where the provider doesn't tell it. */
export const seedPassword: string = '';
