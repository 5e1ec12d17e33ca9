import { BaseModel, ModelData } from './base.model';

/** An entry of a restaurant's list of events, as the platform sends it. */
export class LocationEvent extends BaseModel {
  constructor(data?: ModelData<LocationEvent> | null) {
    super();
    this.initialize(data);
  }
}
