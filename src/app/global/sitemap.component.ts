import { Component } from '@angular/core';
import { GlobalMenuBase } from '../../core/menu/global-menu.base';

/** A page for crawlers. It loads the global menu into the state, but shows nothing. */
@Component({ selector: 'app-sitemap', template: '' })
export class SitemapComponent extends GlobalMenuBase {}
