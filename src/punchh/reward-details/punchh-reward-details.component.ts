import { ChangeDetectionStrategy, Component } from '@angular/core';
import { PunchhRewardDetailsBase } from './punchh-reward-details.base';

/** Placeholder that a brand replaces. */
@Component({ selector: 'app-punchh-reward-details', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
export class PunchhRewardDetailsComponent extends PunchhRewardDetailsBase {}
