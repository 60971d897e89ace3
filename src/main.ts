import { bootstrapApplication } from '@angular/platform-browser';
import { environment } from '@environments/environment';
import { AppComponent } from '@shell/app.component';
import { appConfig } from '@shell/app.config';

Object.assign(globalThis, { CONFIG: environment, VERSION: environment.VERSION });

bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
