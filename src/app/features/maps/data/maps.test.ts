import { TestBed } from '@angular/core/testing';
import { ImageService } from '@core/content/images/image.service';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it, vi } from 'vitest';
import { calculateMapSize, pinPoint } from './map-geometry';
import { MapDetailActions, MapListActions } from './map.actions';
import type { MapRecord, Size } from './map.model';
import { provideMaps } from './map.providers';
import { mapFeature } from './map.reducer';

const aMap = (id: number, rest: Partial<MapRecord> = {}): MapRecord => ({
  id,
  module: 5,
  location_name: `Hall ${id}`,
  map_type: 'img',
  image: `/${id}.png`,
  google_link: '',
  pindrops: [],
  ...rest,
});
const aPin = (id: number) => ({ id, map: 7, x: '0', y: '0', color: '', is_active: id !== 13, location_name: '' });

function setUp() {
  const bed = setUpStore(provideMaps());
  const measure = vi
    .spyOn(TestBed.inject(ImageService), 'getImageDimension')
    .mockResolvedValue({ width: 400, height: 200 });
  return { ...bed, measure, detail: () => bed.read(mapFeature.selectDetailView) };
}

describe('maps', () => {
  it.each([
    [400, 200, '0', '0', [25, -50]],
    [400, 200, '50', '50.00', [0, 0]],
    [200, 400, '100', '100', [-50, 25]],
    [400, 200, '', '', undefined],
  ])('places a pin on a %i by %i image at %j, %j', (width, height, x, y, point) => {
    expect(pinPoint({ x, y }, calculateMapSize({ width, height }))).toEqual(point);
  });

  it("lists a module's own maps in its order, and keeps them when a refresh fails", () => {
    const { dispatch, respond, respondWithError, read, toasts } = setUp();
    dispatch(MapListActions.enterList({ moduleId: 5 }));
    respond('/maps/', [aMap(1), aMap(2, { module: 6 }), aMap(3), aMap(4, { location_name: 'Quay' })]);
    respond('/module-types/map/', [{ module: 5, map_ordering: { order_by: 'custom', fields: [] }, maps: [4, 3, 1] }]);
    dispatch(MapListActions.submitSearch({ searchTerm: 'HALL' }));
    dispatch(MapListActions.refreshPageData());
    respondWithError('/maps/');

    expect(read(mapFeature.selectListView)).toMatchObject({ status: 'loaded', maps: [{ id: 3 }, { id: 1 }] });
    expect(toasts()).toHaveLength(1);
  });

  it.each([
    { pins: [11, 12, 13], pindrop: undefined, drawn: [11, 12], focused: false },
    { pins: [11, 12, 13], pindrop: 12, drawn: [12], focused: true },
    { pins: [11, 12, 13], pindrop: 13, drawn: [], focused: true },
    { pins: [12], pindrop: 12, drawn: [12], focused: false },
    { pins: [12], pindrop: 99, drawn: [], focused: true },
  ])('with the pins $pins and the selected pin $pindrop, draws $drawn', async ({ pins, pindrop, drawn, focused }) => {
    const { dispatch, respond, detail } = setUp();
    dispatch(MapDetailActions.enterDetail({ mapId: 7, pindrop }));
    respond('/maps/', [aMap(7, { pindrops: pins.map(aPin) })]);
    await vi.waitUntil(() => detail().status === 'loaded');
    expect(detail()).toMatchObject({ pindrops: drawn.map(aPin), focused });

    dispatch(MapDetailActions.seeAll());
    expect(detail()).toMatchObject({ pindrops: pins.filter((id) => id !== 13).map(aPin), focused: false });
  });

  it('does not show the previous map if its image loads after the next map has opened', async () => {
    const { dispatch, respond, detail, measure } = setUp();
    let resolveSize: (size: Size) => void = () => undefined;
    const lateSize = new Promise<Size>((resolve) => (resolveSize = resolve));
    measure.mockReturnValueOnce(lateSize);
    dispatch(MapDetailActions.enterDetail({ mapId: 1 }));
    respond('/maps/', [aMap(1)]);
    dispatch(MapDetailActions.enterDetail({ mapId: 2 }));
    respond('/maps/', [aMap(2, { map_type: 'gmap' })]);
    resolveSize({ width: 1, height: 1 });
    await lateSize;

    expect(detail().map?.id).toBe(2);
    expect(measure).toHaveBeenCalledOnce();
  });
});
