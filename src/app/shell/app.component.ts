import { Component } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';

@Component({
  selector: 'pv-app',
  imports: [IonApp, RouterOutlet],
  template: '<ion-app class="new-app"><router-outlet /></ion-app>',
})
export class AppComponent {}
