import { Settings } from './settings';

/** The settings for the core. `GorvelCoreModule.forRoot` fills them before any core class runs. */
export const CoreEnvironment: Settings = {};
