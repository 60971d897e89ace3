import {
  afterRenderEffect,
  Component,
  ElementRef,
  inject,
  input,
  signal,
  untracked,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectText } from '@core/app/i18n/text';
import { injectIsPrinting } from '@core/device/browser/is-printing';
import { observeSize } from '@core/device/browser/observe-size';
import { isKeyboardInUse } from '@core/interaction/is-keyboard-in-use';
import { preferredScrollBehavior } from '@shared/scrolling/scroll-behavior';
import { control, map as createMap, CRS, imageOverlay, latLng, layerGroup, type Map, type Marker } from 'leaflet';
import { filter, finalize } from 'rxjs';
import { imageBounds, WHOLE_MAP } from '../../data/map-geometry';
import type { MapRecord, Pindrop, Size } from '../../data/map.model';
import { createMarkers } from './create-markers';

const FOCUS_ZOOM = 3;
const ZOOM_STEP = 0.1;
/**
 * The delay before the map is removed. The library ends a zoom with a timer, which it never cancels, and which throws
 * if the map has already been removed.
 */
const ZOOM_SETTLED_MS = 500;

/** A venue's image with its pins. The user can pan and zoom it. */
@Component({
  selector: 'pv-map-image',
  template: '',
  styleUrl: './map-image.component.scss',
  // The library creates the elements, so scoped styles wouldn't apply to them.
  encapsulation: ViewEncapsulation.None,
  host: {
    role: 'group',
    dir: 'ltr',
    '[class.on-paper]': 'isPrinting()',
    '[attr.aria-label]': 'map().location_name',
    '(document:keydown.escape)': 'closePopup()',
  },
})
export class MapImageComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly text = injectText();
  private readonly view = signal<Map | undefined>(undefined);
  private isFlying = false;
  protected readonly isPrinting = injectIsPrinting();

  readonly map = input.required<MapRecord>();
  readonly mapSize = input.required<Size>();
  readonly pindrops = input.required<readonly Pindrop[]>();
  /** Zooms to the first pin and shows its name, instead of showing the whole map. */
  readonly zoomToPin = input(false);

  constructor() {
    // Creates the map only once the host has a size, because the library can't fit a map into an empty container. Then
    // adapts the map to each new size, because the library doesn't notice when its container is resized.
    observeSize(this.host)
      .pipe(
        filter(({ contentRect }) => contentRect.width > 0 && contentRect.height > 0),
        takeUntilDestroyed(),
        finalize(() => setTimeout(() => this.view()?.remove(), ZOOM_SETTLED_MS)),
      )
      .subscribe(() => this.view.update((view) => (view ? this.fitToHost(view) : this.createView())));

    // Printing changes the host's size, but the browser prints before `observeSize` reports the new size.
    afterRenderEffect(() => {
      this.isPrinting();
      untracked(() => this.view.update((view) => view && this.fitToHost(view)));
    });

    afterRenderEffect((onCleanup) => {
      const view = this.view();
      if (!view) return;
      const { image, location_name: alt } = this.map();
      const markers = createMarkers(this.pindrops(), this.mapSize());
      const layers = layerGroup([imageOverlay(image ?? '', imageBounds(this.mapSize()), { alt }), ...markers]).addTo(
        view,
      );
      for (const pin of markers) pin.getElement()?.setAttribute('aria-label', this.text('MAP_MARKER_ARIA_LABEL'));
      this.zoomTo(view, this.zoomToPin() ? markers[0] : undefined);
      onCleanup(() => layers.remove());
    });
  }

  focus(): void {
    this.host.focus();
  }

  /**
   * Closes the popup when the user presses Escape anywhere on the page. The library does so only while the map itself
   * has the focus.
   */
  protected closePopup(): void {
    if (isKeyboardInUse()) return;
    const hadFocus = !!document.activeElement?.closest('.leaflet-popup');
    this.view()?.closePopup();
    if (hadFocus) this.focus();
  }

  private createView(): Map {
    const view = createMap(this.host, {
      crs: CRS.Simple,
      center: [0, 0],
      zoom: 0,
      maxZoom: 6,
      zoomSnap: ZOOM_STEP,
      // `fitToHost` handles resizing, because it needs the old size to find out whether the whole map was visible.
      trackResize: false,
      attributionControl: false,
      zoomControl: false,
    })
      .addControl(
        control.zoom({
          position: 'bottomright',
          zoomInTitle: this.text('MAP_ZOOM_IN'),
          zoomOutTitle: this.text('MAP_ZOOM_OUT'),
        }),
      )
      .on('popupopen', ({ popup }) => {
        // The library always labels the close button in English, and has no setting for the label.
        popup
          .getElement()
          ?.querySelector('.leaflet-popup-close-button')
          ?.setAttribute('aria-label', this.text('SHARED_CLOSE'));
      });
    return view.on('moveend', () => this.keepCentreOnImage(view));
  }

  /**
   * Adapts the map to its host's new size. If the whole map was visible, it stays completely visible. Otherwise, only
   * the centre stays in place.
   */
  private fitToHost(view: Map): Map {
    if (this.isFlying) return view.once('moveend', () => this.fitToHost(view));
    const showedAll = view.getZoom() < view.getBoundsZoom(WHOLE_MAP) + ZOOM_STEP / 2;
    view.invalidateSize();
    return showedAll ? view.fitBounds(WHOLE_MAP, { animate: false }) : view;
  }

  /** Moves the map back if the user has dragged the image away from the centre of the view. */
  private keepCentreOnImage(view: Map): void {
    const centre = view.getCenter();
    const [[south, west], [north, east]] = imageBounds(this.mapSize());
    const nearestOnImage = latLng(clamp(centre.lat, south, north), clamp(centre.lng, west, east));
    // Ignores a distance of up to one pixel, because the library moves the map by whole pixels.
    if (view.project(centre).distanceTo(view.project(nearestOnImage)) > 1)
      view.panTo(nearestOnImage, { animate: preferredScrollBehavior() === 'smooth' });
  }

  private zoomTo(view: Map, pin: Marker | undefined): void {
    const animate = preferredScrollBehavior() === 'smooth';
    this.isFlying = true;
    view.once('moveend', () => (this.isFlying = false));
    if (!pin) {
      view.flyToBounds(WHOLE_MAP, { animate, duration: 0.4 });
      return;
    }
    // Opens the popup after the animation. Opening it earlier would pan the map, and end the animation.
    view.once('moveend', () => pin.openPopup());
    view.flyTo(pin.getLatLng(), FOCUS_ZOOM, { animate, duration: 0.8 });
  }
}

function clamp(value: number, min: number, max: number): number {
  return Math.min(Math.max(value, min), max);
}
