/* Stands in for Firebase's first module: there is no project to open. */
export const initializeApp = (options) => ({ options });
