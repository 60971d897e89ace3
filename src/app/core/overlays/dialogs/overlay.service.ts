import { inject, Injector, Service, type InputSignalWithTransform, type Type } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import type { ModalOptions, PopoverOptions } from '@ionic/angular/common';
import { catchError, map, of, type Observable } from 'rxjs';
import { ToastService } from '../notifications/toast.service';
import { OverlayRef } from './overlay-ref';
import { presentOverlay, type IonicOverlay } from './present-overlay';

type InputValue<Member> = Member extends () => infer Read
  ? Member extends InputSignalWithTransform<Read, infer Write>
    ? Write
    : never
  : never;

export type InputsOf<Component> = {
  [Name in keyof Component as [InputValue<Component[Name]>] extends [never] ? never : Name]?: InputValue<
    Component[Name]
  >;
};

/** The value that the component passes to `overlay.close`, or undefined if the overlay was closed in another way. */
export type ResultOf<Component> =
  (Component extends { overlay: OverlayRef<infer Result> } ? Result : never) | undefined;

interface OverlayContent<Component> {
  /** `() => import('./x.component').then((file) => file.XComponent)` */
  component: () => Promise<Type<Component>>;
  inputs?: NoInfer<InputsOf<Component>>;
  /** The accessible name: a translation key or plain text. */
  label: string;
  labelParams?: Record<string, unknown>;
  /** Set if the component needs the providers of a page or route. */
  injector?: Injector;
}

type Settings<Options> = Omit<Options, 'component' | 'componentProps' | 'injector'>;

/** Set `cssClass: 'pv-modal-fit'` for a small dialog that is as high as its content. */
export type ModalRequest<Component> = OverlayContent<Component> & Settings<ModalOptions>;

/** Set `event` to the tap event, so that the popover points at the tapped element. */
export type PopoverRequest<Component> = OverlayContent<Component> & Settings<PopoverOptions>;

interface Controller {
  create(options: ModalOptions & PopoverOptions): Promise<IonicOverlay>;
}

/**
 * Opens components over the page, in a modal or popover. Subscribing opens the overlay, and unsubscribing closes it. So
 * `exhaustMap` prevents a second overlay on a double tap, and `takeUntil` closes the overlay. Emits once, when the
 * overlay begins to close. Never fails: if the component can't be loaded, shows an error toast and emits undefined.
 */
@Service()
export class OverlayService {
  private readonly injector = inject(Injector);
  private readonly text = injectText();
  private readonly toastService = inject(ToastService);

  openModal<Component>(request: ModalRequest<Component>): Observable<ResultOf<Component>> {
    return this.open(request, async () => (await import('@ionic/angular/modal-controller')).ModalController);
  }

  openPopover<Component>(request: PopoverRequest<Component>): Observable<ResultOf<Component>> {
    // Sets the role, because Ionic marks a popover as modal, but gives it no role.
    const dialog = { ...request, htmlAttributes: { role: 'dialog', ...request.htmlAttributes } };
    return this.open(dialog, async () => (await import('@ionic/angular/popover-controller')).PopoverController);
  }

  private open<Component>(
    request: ModalRequest<Component> | PopoverRequest<Component>,
    loadController: () => Promise<Type<Controller>>,
  ): Observable<ResultOf<Component>> {
    const { component: loadComponent, inputs, label, labelParams, injector = this.injector, ...settings } = request;
    const create = async () => {
      const [component, controller, { OVERLAY_PROVIDERS }] = await Promise.all([
        loadComponent(),
        loadController(),
        import('./overlay-providers'),
      ]);
      const ref: OverlayRef<unknown> = { close: (result) => void overlay.then((shown) => shown.dismiss(result)) };
      // Provides the controller here and not at the root, because the app would otherwise load the controller's code
      // when it starts.
      const scope = Injector.create({ parent: this.injector, providers: [...OVERLAY_PROVIDERS, controller] });
      const overlay = scope.get(controller).create({
        ...settings,
        component,
        componentProps: inputs,
        injector: Injector.create({ parent: injector, providers: [{ provide: OverlayRef, useValue: ref }] }),
        htmlAttributes: {
          'aria-label': this.text(label, labelParams),
          ...settings.htmlAttributes,
        },
      });
      return overlay;
    };
    const result$ = presentOverlay(create, 'onWillDismiss').pipe(
      map(({ data }) => data ?? undefined),
      catchError((error: unknown) => {
        console.error(error);
        this.toastService.error();
        return of(undefined);
      }),
    );
    return result$ as Observable<ResultOf<Component>>;
  }
}
