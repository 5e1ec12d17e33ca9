/** Names by which Ionic tells platforms apart. */
export enum DevicePlatform {
  Mobileweb = 'mobileweb',
  Hybrid = 'hybrid',
  IOS = 'ios',
  Android = 'android',
  Electron = 'electron',
}

/** Answers of the device to "may this app send push messages?". */
export enum PushPermissionState {
  prompt = 'prompt',
  'prompt-with-rationale' = 'prompt-with-rationale',
  granted = 'granted',
  denied = 'denied',
}
