import { BaseModel, ModelData, withModels } from './base.model';

class DisclaimerImage extends BaseModel {
  groupname!: string;
  description?: string | null;
  isdefault = true;
  filename!: string;
  url?: string | null;

  constructor(data?: ModelData<DisclaimerImage> | null) {
    super();
    this.initialize(data);
  }
}

export class Disclaimer extends BaseModel {
  /** The word in `disclaimer` that is replaced by an image. */
  code?: string | null;
  name!: string;
  /** HTML. */
  disclaimer!: string;
  images: DisclaimerImage[] = [];

  constructor(data?: ModelData<Disclaimer> | null) {
    super();
    this.initialize(withModels(data, { images: DisclaimerImage }));
    this.disclaimer ??= '';
  }
}

/** The notes below a restaurant's menu and its products. */
export class Disclaimers extends BaseModel {
  /** Prefix of all image file names. */
  imagepath?: string;
  disclaimers: Disclaimer[] = [];

  constructor(data?: ModelData<Disclaimers> | null) {
    super();
    this.initialize(withModels(data, { disclaimers: Disclaimer }));
  }
}
