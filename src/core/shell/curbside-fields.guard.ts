import { Injectable, inject } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { OrderCustomField } from '../models/custom-field.model';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { sendElsewhere } from './send-elsewhere';

/** Nobody pays for a curbside order before the restaurant knows which car to look for. */
@Injectable({ providedIn: 'root' })
export class CurbsideFieldsGuard implements CanActivate {
  private readonly router = inject(Router);
  private readonly state = inject(AppStateSelectors).now;

  canActivate(): boolean {
    const { basket } = this.state();
    const lacksDetail = basket?.isCurbside() && basket.customfields?.some(isMissing);
    return !lacksDetail || sendElsewhere(this.router, ['/order', 'my-bag']);
  }
}

/** A field for "Other" only accompanies a list and may stay empty. */
function isMissing({ value, isrequired, scope, label }: OrderCustomField): boolean {
  return !value && isrequired && !!scope?.includes('curbside') && !label?.toLowerCase().includes('other');
}
