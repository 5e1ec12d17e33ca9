import { Settings } from './settings';

/** The settings for the core, which `GorvelCoreModule.forRoot` adds at the start. */
export const CoreEnvironment: Settings = {};
