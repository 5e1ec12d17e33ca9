import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, map } from 'rxjs';
import { AppStateSelectors } from '../../../core/state/app-state-selectors.service';

/** The points that the member can spend; `undefined` until they are loaded. Ignores all but whole numbers. */
export function memberPoints(): Signal<number | undefined> {
  const points = inject(AppStateSelectors).loyaltyPoints.pipe(
    map((record) => (record ? Number(record.currentPoints ?? NaN) : undefined)),
    filter((value) => value === undefined || Number.isInteger(value)),
  );
  return toSignal(points);
}
