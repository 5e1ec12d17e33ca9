import { Directive, ElementRef, ViewContainerRef, computed, effect, inject, input, signal } from '@angular/core';
import { DefaultBusyComponent } from './default-busy.component';

/** A value that a page can wait for. `true` means busy, until another value is bound. */
export type Busy = PromiseLike<unknown> | boolean | null | undefined;

/**
 * Shows that work is in progress: `<section [busy]="loadingPromise">`, or a list of promises. An overlay covers the
 * element until all promises that were ever bound have resolved or rejected. A button stays visible and gets a spinner.
 */
@Directive({ selector: '[busy]', host: { '[attr.aria-busy]': 'isButton && waiting() ? true : null' } })
export class BusyDirective {
  readonly busy = input.required<Busy | readonly Busy[]>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly views = inject(ViewContainerRef);
  private readonly known = new WeakSet<object>();
  private readonly pending = signal(0);
  private readonly bound = computed(() => [this.busy()].flat() as Busy[]);

  protected readonly isButton = this.host.matches('button, .btn');
  protected readonly waiting = computed(() => this.pending() > 0 || this.bound().includes(true));

  constructor() {
    effect(() => this.bound().forEach((entry) => this.follow(entry)));
    effect(() => {
      if (this.isButton) return;
      if (!this.waiting()) this.views.clear();
      else if (!this.views.length) this.cover();
    });
  }

  private follow(entry: Busy): void {
    if (!entry || entry === true || this.known.has(entry)) return;
    this.known.add(entry);
    this.pending.update((count) => count + 1);
    const done = () => this.pending.update((count) => count - 1);
    entry.then(done, done);
  }

  private cover(): void {
    const overlay: HTMLElement = this.views.createComponent(DefaultBusyComponent).location.nativeElement;
    if (this.host.matches('ion-content')) overlay.slot = 'fixed'; // doesn't scroll with the page
    this.host.append(overlay);
  }
}
