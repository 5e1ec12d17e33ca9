/* Simulates Firebase's app module, without a project. */
export const initializeApp = (options) => ({ options });
