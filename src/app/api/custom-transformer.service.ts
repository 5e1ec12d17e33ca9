import { Injectable } from '@angular/core';
import { Transformer } from '../../core/api/transformer.service';
import { CmsContent } from '../../core/models/cms-content.model';
import { Restaurant } from '../../core/models/restaurant.model';
import { pause } from '../../core/util/pause';

const SECOND_TRY_MS = 500;

/** Also creates CMS content, and waits before it retries to load the restaurant of a basket. */
@Injectable({ providedIn: 'root' })
export class CustomTransformer extends Transformer {
  constructor() {
    super();
    this.robotsInDisguise['cmsData'] = (body: { content?: object[] } | null) =>
      Array.isArray(body?.content) ? new CmsContent(body.content[0]) : body;
  }

  protected override async basketRestaurant(id: number): Promise<Restaurant | undefined> {
    const restaurant = await this.tryLocation(id);
    if (restaurant) return restaurant;
    await pause(SECOND_TRY_MS);
    return this.tryLocation(id);
  }
}
