import { Component } from '@angular/core';
import { GlobalMenuBase } from '../../core/menu/global-menu.base';

/** A page for crawlers. It loads the menu into the store, but shows nothing. */
@Component({ selector: 'app-sitemap', template: '' })
export class SitemapComponent extends GlobalMenuBase {}
