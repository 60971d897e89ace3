import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { WindowToken } from '@core/device/browser/window.token';
import { GaBuilderService } from './trackers/ga-builder.service';
import { GtagBuilderService } from './trackers/gtag-builder.service';
import { HotjarBuilderService } from './trackers/hotjar-builder.service';
import type { TrackerBuilder } from './trackers/tracker-builder';
import { TrackerName, type TrackingTag } from './tracking-tag.model';

@Service()
export class TagManagerService {
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly window = inject(WindowToken);
  private readonly hotjar = inject(HotjarBuilderService);
  private readonly pendingActions = inject(PendingActions);
  private readonly builders = new Map<string, TrackerBuilder>([
    ['ga', inject(GaBuilderService)],
    ['gtag', inject(GtagBuilderService)],
    ['hotjar', this.hotjar],
  ]);
  private readonly loadedBuilders = new Set<TrackerBuilder>();
  private trackedApp?: string;

  /** `nativeId` is the device's id, which replaces cookies in the native app. Empty in browsers. */
  loadTags(types: string[], tags: TrackingTag[], { app, nativeId }: { app: string; nativeId: string }): void {
    this.trackedApp = app;
    for (const type of types) {
      const builder = this.builders.get(type);
      if (!builder) continue;
      const trackers = tags
        .filter(({ tag_type }) => tag_type === type)
        .map(({ name, token }) => ({ name: name || TrackerName.Client, token }));
      this.loadedBuilders.add(builder);
      builder.load(trackers, nativeId);
    }
  }

  /**
   * Stops the event's trackers permanently. If the trackers belong to another event, they only stay paused, because
   * each event has its own consent.
   */
  removeTags(app: string): void {
    if (app !== this.trackedApp) return;
    for (const builder of this.loadedBuilders) builder.remove();
    // Reloads the page, because Hotjar would otherwise keep recording. But waits for pending writes first: if the user
    // has withdrawn the consent in another tab, this tab may still be sending changes.
    if (this.loadedBuilders.has(this.hotjar))
      this.pendingActions.settled$.subscribe(() => this.window.location.reload());
  }

  /**
   * Call when an event opens. Pauses all trackers until the user has consented to cookies for this event. Hotjar can't
   * be paused, so if it was loaded for another event, reloads the app.
   */
  pauseFor(nextApp: string): void {
    for (const builder of this.loadedBuilders) builder.pause();
    if (nextApp === this.trackedApp || !this.loadedBuilders.has(this.hotjar)) return;
    const target = this.router.currentNavigation()?.extractedUrl.toString() ?? `/${encodeURIComponent(nextApp)}`;
    this.window.location.assign(this.location.prepareExternalUrl(target));
  }
}
