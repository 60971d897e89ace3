import { Directive, effect, inject, TemplateRef, ViewContainerRef } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';

@Directive({ selector: '[pvIfAuthenticated]' })
export class IfAuthenticatedDirective {
  constructor() {
    const template = inject<TemplateRef<unknown>>(TemplateRef);
    const container = inject(ViewContainerRef);
    const authenticated = toSignal(inject(AuthenticationFacadeService).isAuthenticated());

    effect(() => {
      if (authenticated()) container.createEmbeddedView(template);
      else container.clear();
    });
  }
}
