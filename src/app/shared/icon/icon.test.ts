import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it, vi } from 'vitest';
import { IconComponent } from './icon.component';

const svg = (id: string) => `<svg xmlns="http://www.w3.org/2000/svg" id="${id}" />`;

describe('pv-svg-icon', () => {
  it('fetches each file once, even if the icon changes before the response', async () => {
    const { request, requests } = setUpStore();
    const first = await render(IconComponent, { name: 'crown' });
    await first.update({ name: 'pdf' });
    request('pdf.svg').flush(svg('pdf'));
    request('crown.svg').flush(svg('crown'));
    expect(first.find('svg').id).toBe('pdf');

    await first.update({ name: 'crown' });
    expect(first.find('svg').id).toBe('crown');
    await first.update({ name: 'constructor' });
    expect([first.element.children.length, requests('')]).toEqual([0, []]);
  });

  it('fetches the file again after a failed request', async () => {
    const { request } = setUpStore();
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    await render(IconComponent, { name: 'crown' });
    request('crown.svg').error(new ProgressEvent('error'));
    warn.mockRestore();

    const later = await render(IconComponent, { name: 'crown' });
    request('crown.svg').flush(svg('crown'));
    expect(later.find('svg').id).toBe('crown');
  });
});
