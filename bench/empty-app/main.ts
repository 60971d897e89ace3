// The smallest possible app with Angular, Ionic and the store. It is the baseline for the benchmark in cold-visit.ts.
import { provideHttpClient } from '@angular/common/http';
import { Component } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { provideEffects } from '@ngrx/effects';
import { provideStore } from '@ngrx/store';
import { provideIonicCore } from '@shell/start/ionic.providers';

@Component({
  selector: 'pv-empty-page',
  imports: [IonCard, IonContent, IonHeader, IonTitle, IonToolbar],
  template: `
    <ion-header>
      <ion-toolbar><ion-title>Empty</ion-title></ion-toolbar>
    </ion-header>
    <ion-content><ion-card>Drawn</ion-card></ion-content>
  `,
})
class EmptyPageComponent {}

@Component({
  selector: 'pv-app',
  imports: [IonApp, IonRouterOutlet],
  template: '<ion-app><ion-router-outlet /></ion-app>',
})
class EmptyAppComponent {}

void bootstrapApplication(EmptyAppComponent, {
  providers: [
    provideHttpClient(),
    provideIonicCore(),
    provideRouter([{ path: '**', component: EmptyPageComponent }]),
    provideStore(),
    provideEffects(),
  ],
});
