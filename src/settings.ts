/** What differs from one installation of the site to another. */

/** The centre's Firebase project, to which the folder for hosting is uploaded. */
export const cloudProject = 'orvane-english-center';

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
