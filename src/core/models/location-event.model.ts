/*
 * Passes the given data to initialize and declares no fields itself.
 */
import { BaseModel, ModelData } from './base.model';

export class LocationEvent extends BaseModel {
  constructor(data?: ModelData<LocationEvent> | null) {
    super();
    this.initialize(data);
  }
}
