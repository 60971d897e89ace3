import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { MfaDevice } from '@core/authentication/mfa.model';
import type { PrivacySettings } from '@features/auth/data/legal/privacy-settings';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export type NotificationSettings = Pick<
  AuthenticatedPerson,
  'in_app_notification_preference' | 'receive_automated_emails'
>;

export const UserAccountActions = createActionGroup({
  source: 'User Account',
  events: {
    'Open Privacy Settings': emptyProps(),
    'Save Privacy Settings': props<{ settings: PrivacySettings }>(),
    'Open Notification Settings': emptyProps(),
    'Save Notification Settings': props<{ settings: NotificationSettings }>(),
    'Open Request Data Prompt': emptyProps(),
    'Request User Data': props<{ password: string }>(),
    'Request User Data Success': emptyProps(),
    'Request User Data Failure': props<{ error: unknown }>(),
    'Open User Deletion Prompt': emptyProps(),
    'Delete User Data': emptyProps(),
    'Delete User Data Success': emptyProps(),
    'Delete User Data Failure': props<{ error: unknown }>(),
  },
});

export const UserMfaActions = createActionGroup({
  source: 'User Mfa',
  events: {
    'Create Component': emptyProps(),
    'Destroy Component': emptyProps(),
    'Fetch Devices Success': props<{ devices: MfaDevice[] }>(),
    'Fetch Devices Failure': props<{ error: unknown }>(),
    'Add Device': emptyProps(),
    'Verify Device Success': props<{ calibratedDevice: MfaDevice }>(),
    'Open Edit Device Modal': props<{ device: MfaDevice }>(),
    'Update Device': props<{ deviceId: number; device: Pick<MfaDevice, 'device_name'> }>(),
    'Update Device Success': props<{ device: MfaDevice }>(),
    'Update Device Failure': props<{ error: unknown }>(),
    'Delete Device': props<{ deviceId: number }>(),
    'Confirm Delete Device': props<{ deviceId: number }>(),
    'Delete Device Success': props<{ deviceId: number }>(),
    'Delete Device Failure': props<{ error: unknown }>(),
  },
});
