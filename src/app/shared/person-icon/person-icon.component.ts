import { Component, computed, input, output } from '@angular/core';
import { injectIsPartVisible } from '@core/people/people-visibility.token';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageDimensionsPipe } from '../pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '../pipes/unless-broken.pipe';

/**
 * A round avatar: the picture, or else the initials, as far as the event's visibility rules allow. Screen readers
 * ignore the avatar, so show the person's name next to it.
 */
@Component({
  selector: 'pv-person-icon',
  imports: [ImageDimensionsPipe, TranslatePipe, UnlessBrokenPipe],
  templateUrl: './person-icon.component.html',
  styleUrl: './person-icon.component.scss',
  host: { '[class]': '"size-" + size()' },
})
export class PersonIconComponent {
  readonly person = input<PersonIdentity | null>();
  /** The requested image size, in pixels. */
  readonly srcSize = input(80);
  readonly size = input<'xsmall' | 'small' | 'medium' | 'large' | 'xlarge' | 'xxlarge'>('medium');
  /** The icon of the button in the corner. */
  readonly icon = input<string>();
  readonly iconAriaLabel = input<string>();

  readonly profilePictureClicked = output<string>();
  readonly iconButtonClicked = output();

  private readonly isPartVisible = injectIsPartVisible(this.person);

  protected readonly picture = computed(() => (this.isPartVisible('picture') ? this.person()?.app_picture : undefined));

  protected readonly initials = computed(() =>
    (['first_name', 'last_name'] as const)
      .filter(this.isPartVisible)
      .map((part) => Array.from(this.person()?.[part] ?? '')[0])
      .join('')
      .toUpperCase(),
  );
}
