import { BaseModel, ModelData } from './base.model';

export class AlertModalConfig extends BaseModel {
  title?: string | null;
  /** Lines of text. A native alert shows only the first. */
  description?: unknown[] | null;
  /** Shows the description as text, not as HTML. Needed for texts of the platform, which may repeat a guest's input. */
  isPlainText?: boolean = false;
  button?: string | null;
  subTitle?: string | null;
  leadText?: string | null;
  closeButton?: string | null;
  hasCloseButton?: boolean = false;
  /** Asks for the name of a favourite. */
  hasFormField?: boolean = false;
  /** Whether the alert answers a tap at once. Other alerts ignore the first taps, which were meant for the page. */
  isAsked?: boolean = false;
  /** Whether `ignoreDoubleTaps` ignores a second tap for longer. Set for questions, except for those with a form field. */
  isQuestion?: boolean = false;
  /** Receives `true` if the guest confirms, else `false`. */
  callback?: ((confirmed: boolean) => unknown) | null;
  /** With `once`, an alert with this name is shown once per app start. */
  name?: string | null;
  once?: boolean = false;
  /** Uses a native alert on phone and kiosk; `forceIonAlert` does so everywhere. */
  ionAlert?: boolean = true;
  /** Swaps the results of a native alert's two buttons. */
  cancelTriggersCallback?: boolean = false;
  forceIonAlert?: boolean = false;
  backdropDismiss?: boolean = true;
  canDismiss?: boolean = true;
  cssClass?: string | null;
  /** The path of an image, for other brands. This app doesn't show it. */
  assetSrcPath?: string | null;

  constructor(data?: ModelData<AlertModalConfig> | null) {
    super();
    this.initialize(data);
  }
}
