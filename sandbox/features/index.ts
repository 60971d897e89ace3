// Sorted, an entry a line.
export { eventEndpoints } from './event/endpoints';
export { loginEndpoints } from './login/endpoints';
export { peopleVisibilityEndpoints } from './people/visibility';
export { pictureEndpoints } from './pictures/endpoints';
export { presenceEndpoints } from './presence/endpoints';
export { startEndpoints } from './start/endpoints';
