import type { ValidationErrors } from '@angular/forms';

type PasswordStrength = 'weak' | 'medium' | 'strong';

const REQUIREMENTS = [
  { label: 'PASSWORD_REQUIREMENTS_LENGTH', brokenBy: ['required', 'minlength'] },
  { label: 'PASSWORD_REQUIREMENTS_NUMBER', brokenBy: ['containsNumber'] },
  { label: 'PASSWORD_REQUIREMENTS_CASING', brokenBy: ['containsMixedCase'] },
  { label: 'PASSWORD_REQUIREMENTS_SPECIAL_CHAR', brokenBy: ['containsSpecialChar'] },
];

const VERDICTS: Record<PasswordStrength, string> = {
  weak: 'PASSWORD_STRENGTH_WEAK',
  medium: 'PASSWORD_STRENGTH_MEDIUM',
  strong: 'PASSWORD_STRENGTH_STRONG',
};

/**
 * Rates a password by the errors of its control. Each of the four listed requirements adds 20 %, and so does a password
 * that isn't empty.
 */
export function ratePassword(errors: ValidationErrors | null) {
  const passes = (key: string) => !(key in (errors ?? {}));
  const requirements = REQUIREMENTS.map(({ label, brokenBy }) => ({ label, met: brokenBy.every(passes) }));
  const percentage = 20 * (requirements.filter(({ met }) => met).length + Number(passes('required')));
  const strength: PasswordStrength = percentage === 100 ? 'strong' : percentage > 60 ? 'medium' : 'weak';
  return { requirements, percentage, strength, verdict: percentage > 0 ? VERDICTS[strength] : undefined };
}
