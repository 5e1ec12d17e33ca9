import { Directive, OnInit, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppStateActions } from '../facade/app-state-actions.service';
import { AppStateSelectors } from '../state/app-state-selectors.service';
import { Logger } from '../util/logger.service';

/** Base of pages that load the global menu. */
@Directive()
export abstract class GlobalMenuBase implements OnInit {
  protected readonly actions = inject(AppStateActions);
  protected readonly logger = new Logger('GlobalMenu');
  readonly globalMenu = toSignal(inject(AppStateSelectors).globalMenu);

  ngOnInit(): void {
    this.getGlobalMenu().catch((failure) => this.logger.error('The menu for all could not be loaded', failure));
  }

  /** Loads the global menu. Rejects if there is none, or after a failure. */
  async getGlobalMenu(): Promise<void> {
    const answer = await this.actions.getGlobalMenu().catch(() => undefined);
    if (!answer?.payload) throw new Error('Menu is not found');
  }
}
