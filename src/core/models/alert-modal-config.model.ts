import { BaseModel, ModelData } from './base.model';

/** One alert or confirmation dialog. */
export class AlertModalConfig extends BaseModel {
  title?: string | null;
  /** Lines of text; an alert in the phone's own style shows the first alone. */
  description?: unknown[] | null;
  /** Shows the description as it is written, for words that come from outside: a server may repeat what somebody typed. */
  isPlainText?: boolean = false;
  button?: string | null;
  subTitle?: string | null;
  leadText?: string | null;
  closeButton?: string | null;
  hasCloseButton?: boolean = false;
  /** Asks for the name of a favourite. */
  hasFormField?: boolean = false;
  /** Told true when the user confirms, else false. */
  callback?: ((confirmed: boolean) => unknown) | null;
  /** Identifies the alert for `once`: shown a single time in this run. */
  name?: string | null;
  once?: boolean = false;
  /** In the phone's own style on phone and kiosk; `forceIonAlert` everywhere. */
  ionAlert?: boolean = true;
  /** Swaps what the two buttons of such an alert answer. */
  cancelTriggersCallback?: boolean = false;
  forceIonAlert?: boolean = false;
  backdropDismiss?: boolean = true;
  canDismiss?: boolean = true;
  cssClass?: string | null;
  assetSrcPath?: string | null;

  constructor(data?: ModelData<AlertModalConfig> | null) {
    super();
    this.initialize(data);
  }
}
