import { HttpResponse } from '@angular/common/http';
import { Injectable } from '@angular/core';

interface BasketAnswer {
  basket: object;
  errors?: unknown;
  itemsnottransferred?: string[];
}

/** Brings the few answers that wrap a basket into the shape of a basket. */
@Injectable({ providedIn: 'root' })
export class ResponseTransformer {
  transform(response: HttpResponse<unknown>): HttpResponse<unknown> {
    const { basket, errors, itemsnottransferred } = (response.body ?? {}) as BasketAnswer;
    switch (response.headers.get('ui-response-transformer')) {
      case 'addToBasket':
        return response.clone({ body: errors ? { ...basket, errors } : basket });
      case 'transferBasket':
        // The names lie under their index, where the facade collects them.
        return response.clone({ body: { ...basket, ...itemsnottransferred } });
      default:
        return response;
    }
  }
}
