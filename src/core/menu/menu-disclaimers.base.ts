import { Directive, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, catchError, distinctUntilChanged, from, map, switchMap } from 'rxjs';
import { OloOrderingService } from '../api/olo-ordering.service';
import { Disclaimer, Disclaimers } from '../models/disclaimers.model';
import { CoreEnvironment } from '../settings/core-environment';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { DisclaimerLinkReplacement, getImageTag, replaceCode, replaceLink } from './disclaimer-text';

/** The disclaimers of the chosen restaurant or the global menu, with pictures and links. */
@Directive()
export abstract class MenuDisclaimersBase {
  /** Stays unchanged if a request fails. */
  readonly disclaimer = signal<Disclaimers | undefined>(undefined);

  /** Words that the brand turns into links. */
  protected readonly disclaimerLinkReplacements: DisclaimerLinkReplacement[] = [];
  private readonly ordering = inject(OloOrderingService);

  constructor() {
    inject(AppStateSelectors)
      .selectedLocation.pipe(
        map((restaurant) => restaurant?.id),
        distinctUntilChanged(),
        switchMap((id) => from(this.load(id)).pipe(catchError(() => EMPTY))),
        takeUntilDestroyed(),
      )
      .subscribe((found) => found && this.disclaimer.set(this.goThruDisclaimers(found)));
  }

  goThruDisclaimers(found: Disclaimers): Disclaimers {
    const disclaimers = found.disclaimers?.map(
      (entry) => new Disclaimer({ ...entry, disclaimer: this.rewritten(entry, found.imagepath) }),
    );
    return new Disclaimers({ ...found, disclaimers });
  }

  /** Falls back to the disclaimers of the global menu. */
  private async load(id?: number): Promise<Disclaimers | undefined> {
    const { globalMenuId } = CoreEnvironment;
    const own = id ?? globalMenuId;
    const found = own ? await this.ordering.disclaimers({ id: own }) : undefined;
    if (found?.disclaimers?.length) return found;
    return globalMenuId ? this.ordering.disclaimers({ id: globalMenuId }) : undefined;
  }

  private rewritten(entry: Disclaimer, imagepath?: string): string {
    const target = CoreEnvironment.isMobileApp ? '_system' : '_blank';
    const text = entry.code
      ? replaceCode(entry.disclaimer, entry.code, getImageTag(entry, imagepath))
      : entry.disclaimer;
    return this.disclaimerLinkReplacements.reduce(
      (html, { token, replacementValue, altText }) => replaceLink(html, token, replacementValue, target, altText),
      text,
    );
  }
}
