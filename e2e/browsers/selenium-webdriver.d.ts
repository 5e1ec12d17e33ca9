// The package has no types.
declare module 'selenium-webdriver';
