import { Injectable } from '@angular/core';
import { ResponseTransformer } from '../../core/api/response-transformer.service';

/** Empty, because the brand changes no responses. */
@Injectable({ providedIn: 'root' })
export class AppResponseTransformer extends ResponseTransformer {}
