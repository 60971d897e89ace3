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

  /** `nativeId` is the device's id in the native app, where it takes the place of cookies; empty elsewhere. */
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

  /** Ends the trackers for good, but not those of another event: they are paused, and have consent of their own. */
  removeTags(app: string): void {
    if (app !== this.trackedApp) return;
    for (const builder of this.loadedBuilders) builder.remove();
    // Hotjar goes on recording by itself until the page is loaded anew. If consent was withdrawn in another tab, this
    // one may be saving something.
    if (this.loadedBuilders.has(this.hotjar))
      this.pendingActions.settled$.subscribe(() => this.window.location.reload());
  }

  /** Silences every tracker until the event that is opening has consent of its own. */
  pauseFor(nextApp: string): void {
    for (const builder of this.loadedBuilders) builder.pause();
    if (nextApp === this.trackedApp || !this.loadedBuilders.has(this.hotjar)) return;
    const target = this.router.currentNavigation()?.extractedUrl.toString() ?? `/${encodeURIComponent(nextApp)}`;
    this.window.location.assign(this.location.prepareExternalUrl(target));
  }
}
