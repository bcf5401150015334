/** What differs from one installation of the site to another. */

/** The website and the learners' and parents' portal; each address also answers under a second host name. */
export const publicHosts = ['quilo.example', 'www.quilo.example'] as const;

/** The teachers' and administrators' portal. Sign-ins are kept apart from those of the public address. */
export const staffHosts = ['staff.quilo.example', 'www.staff.quilo.example'] as const;
