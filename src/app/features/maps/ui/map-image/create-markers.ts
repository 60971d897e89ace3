import { divIcon, marker, type DivIcon, type Marker } from 'leaflet';
import { pinPoint } from '../../data/map-geometry';
import type { Pindrop, Size } from '../../data/map.model';

const DEFAULT_COLOUR = '#583470';

// Leaflet renders a string for an icon or a popup as HTML. So names and colours that organisers have entered are passed
// to Leaflet in DOM elements, not in strings.
function element(className: string, text: string): HTMLElement {
  return Object.assign(document.createElement('span'), { className, textContent: text });
}

function createDivIcon(colour: string | null): DivIcon {
  const glyph = element('material-icons map-marker', 'room');
  glyph.ariaHidden = 'true';
  // If `colour` is invalid, the browser ignores it, and the default colour stays.
  glyph.style.color = DEFAULT_COLOUR;
  if (colour) glyph.style.color = colour;
  return divIcon({
    html: glyph,
    className: 'map-marker',
    iconSize: [30, 30],
    iconAnchor: [15, 28],
    popupAnchor: [0, -36],
  });
}

export function createMarkers(pindrops: readonly Pindrop[], mapSize: Size): Marker[] {
  return pindrops.flatMap((pin) => {
    const point = pinPoint(pin, mapSize);
    if (!point) return [];
    const popup = element('map-popup', pin.location_name);
    popup.dir = 'auto';
    return marker(point, { icon: createDivIcon(pin.color), title: pin.location_name }).bindPopup(popup);
  });
}
