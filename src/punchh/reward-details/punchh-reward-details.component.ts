import { ChangeDetectionStrategy, Component } from '@angular/core';
import { PunchhRewardDetailsBase } from './punchh-reward-details.base';

/** Stands in until a brand draws its own. */
@Component({ selector: 'app-punchh-reward-details', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
export class PunchhRewardDetailsComponent extends PunchhRewardDetailsBase {}
