/** Ionic's names of platforms. */
export enum DevicePlatform {
  Mobileweb = 'mobileweb',
  Hybrid = 'hybrid',
  IOS = 'ios',
  Android = 'android',
  Electron = 'electron',
}

/** Whether the guest allows push messages. */
export enum PushPermissionState {
  prompt = 'prompt',
  'prompt-with-rationale' = 'prompt-with-rationale',
  granted = 'granted',
  denied = 'denied',
}
