import { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

interface BasketAnswer {
  basket: object;
  errors?: unknown;
  itemsnottransferred?: string[];
}

/** Converts responses that contain a basket to the basket itself. */
@Injectable({ providedIn: 'root' })
export class ResponseTransformer {
  transform(response: HttpResponse<unknown>): HttpResponse<unknown> {
    const { basket, errors, itemsnottransferred } = (response.body ?? {}) as BasketAnswer;
    switch (response.headers.get('ui-response-transformer')) {
      case 'addToBasket':
        return response.clone({ body: errors ? { ...basket, errors } : basket });
      case 'transferBasket':
        // Adds the item names under their index, as the facade expects them.
        return response.clone({ body: { ...basket, ...itemsnottransferred } });
      default:
        return response;
    }
  }
}
