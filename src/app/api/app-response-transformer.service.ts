import { Injectable } from '@angular/core';
import { ResponseTransformer } from '../../core/api/response-transformer.service';

/** Where the brand would reshape answers of its own. */
@Injectable({ providedIn: 'root' })
export class AppResponseTransformer extends ResponseTransformer {}
