import { Settings } from './settings';

/** The settings as the core reads them; `GorvelCoreModule.forRoot` fills them before any core class runs. */
export const CoreEnvironment: Settings = {};
