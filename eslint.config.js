import js from '@eslint/js';
import ngrx from '@ngrx/eslint-plugin';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import typescript from 'typescript-eslint';

const HTML_FOLDER = 'src/app/core/content/html/**';
const NATIVE_FOLDER = 'src/app/core/device/native/**';

const barrels = [
  { name: '@ionic/angular', message: "Import each piece from its own entry ('@ionic/angular/ion-button')." },
  { name: '@ionic/angular/lazy', message: "Import each piece from its own entry ('@ionic/angular/ion-button')." },
  { name: '@ngrx/store/testing', message: 'Test with the real reducer and effects.' },
];
const nativePlugins = {
  group: ['@capacitor/*', '@capawesome/*', '@onesignal/*', 'capacitor-plugin-*'],
  allowTypeImports: true,
  message: 'Reach native plugins through NativeBridgeService.',
};
const requests = [
  {
    name: 'rxjs',
    importNames: ['catchError'],
    message: 'readLatest, readLive and write handle failures. See docs/reading-and-writing.md.',
  },
  { name: '@ngrx/operators', importNames: ['mapResponse'], message: 'Use readLatest, readLive or write.' },
  {
    name: '@core/authentication/login-ended',
    message: 'When a login ends, reads and writes stop, and the store resets. To close a dialog, use loginEnded$.',
  },
];
/**
 * Exempt from `requests`: they handle failures themselves, to leave out an optional part or to explain the failure. The
 * login page's reducer resets its own state.
 */
const filesWithOwnFailureHandling = [
  'src/app/features/account/data/profile/user-profile.effects.ts',
  'src/app/features/auth/data/login/login.reducer.ts',
  'src/app/features/chat/data/chat-popup.effects.ts',
  'src/app/features/media/video/data/vod-video.resolver.ts',
  'src/app/features/meetings/data/meeting-creation.service.ts',
  'src/app/features/meetings/data/meeting-outcome.service.ts',
  'src/app/features/meetings/form/meeting-form.service.ts',
];
const htmlSinks = [
  'AssignmentExpression > MemberExpression.left[property.name=/^(innerHTML|outerHTML|srcdoc)$/]',
  'MemberExpression[property.name=/^(bypassSecurityTrust|insertAdjacentHTML|createContextualFragment|setHTMLUnsafe)/]',
  'Property > Literal.key[value=/innerHTML|outerHTML|srcdoc/i]',
].map((selector) => ({ selector, message: 'Show HTML with pvSafeHtml or pvCompileHtml, which sanitise it.' }));
const windowOpen = {
  selector: "CallExpression > MemberExpression.callee[object.name='window'][property.name='open']",
  message: 'Open links through UrlUtilityService.',
};

// Finds untranslated text in templates. Text that has to stay English, such as a name for staff only, needs a `lang`.
const icon = "[name='class']:matches([value=/material-icons/], [value.source=/material-icons/])";
const texts = `:not(Element:has(> :matches(${icon}, [name='lang'])))`;
const spokenOrShown =
  '[name=/^(aria-(description|label|roledescription|valuetext)|alt|header|heading|label|message|placeholder|subtitle|title)$/]';
const literal =
  ':matches(ASTWithSource, Binary[operation=/^([+]|[|]{2}|[?]{2})$/], Conditional, Interpolation, ParenthesizedExpression)' +
  ' > LiteralPrimitive[value=/\\p{Ll}/u]';
const untranslated = [
  `${texts} > Text[value=/\\p{L}/u]`,
  `${texts} > BoundText > ASTWithSource[source=/(^|[}]{2})[^{]*\\p{L}/u]`,
  `${texts} > BoundText ${literal}`,
  // A bare scheme, such as "https://", is the same in every language.
  `TextAttribute${spokenOrShown}[value=/\\p{Ll}\\b(?!:[/]{2})/u]`,
  `BoundAttribute${spokenOrShown} ${literal}`,
].map((selector) => ({ selector, message: 'Add this text to src/assets/i18n, and translate its key.' }));
const markup = {
  selector: 'BoundAttribute[name=/^(innerHTML|outerHTML|srcdoc)$/i]',
  message: 'Show HTML with pvSafeHtml or pvCompileHtml, which sanitise it.',
};

export default defineConfig(
  globalIgnores(['.angular', 'android', 'dist', 'ios', 'test-results']),
  { linterOptions: { noInlineConfig: true } },
  {
    files: ['**/*.ts'],
    extends: [js.configs.recommended, typescript.configs.strictTypeChecked, typescript.configs.stylisticTypeChecked],
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    rules: {
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-confusing-void-expression': ['error', { ignoreArrowShorthand: true }],
      '@typescript-eslint/no-extraneous-class': ['error', { allowWithDecorator: true }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      // The server sends "" as often as null, so `||` is usually intended for strings and booleans.
      '@typescript-eslint/prefer-nullish-coalescing': ['error', { ignorePrimitives: { string: true, boolean: true } }],
      '@typescript-eslint/restrict-template-expressions': ['error', { allowNumber: true }],
      '@typescript-eslint/unbound-method': ['error', { ignoreStatic: true }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    plugins: { '@ngrx': ngrx },
    processor: angular.processInlineTemplates,
    rules: {
      'no-console': ['error', { allow: ['warn', 'error', 'debug'] }],
      'no-restricted-syntax': ['error', ...htmlSinks, windowOpen],
      '@typescript-eslint/no-restricted-imports': ['error', { paths: barrels, patterns: [nativePlugins] }],
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'pv', style: 'kebab-case' }],
      '@angular-eslint/prefer-signals': 'error',
      '@angular-eslint/use-lifecycle-interface': 'error',
      '@ngrx/avoid-duplicate-actions-in-reducer': 'error',
      '@ngrx/no-effects-in-providers': 'error',
      '@ngrx/no-multiple-global-stores': 'error',
      '@ngrx/no-typed-global-store': 'error',
      '@ngrx/prefer-action-creator': 'error',
      '@ngrx/prefer-action-creator-in-dispatch': 'error',
      '@ngrx/prefer-action-creator-in-of-type': 'error',
      '@ngrx/prefer-selector-in-select': 'error',
      '@ngrx/require-super-ondestroy': 'error',
    },
  },
  {
    files: ['src/app/features/**/*.ts'],
    ignores: ['**/*.test.ts', ...filesWithOwnFailureHandling],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        { paths: [...barrels, ...requests], patterns: [nativePlugins] },
      ],
    },
  },
  { files: [`${HTML_FOLDER}/*.ts`], rules: { 'no-restricted-syntax': ['error', windowOpen] } },
  {
    files: [`${NATIVE_FOLDER}/*.ts`],
    rules: { '@typescript-eslint/no-restricted-imports': ['error', { paths: barrels }] },
  },
  {
    files: ['src/app/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      '@angular-eslint/template/button-has-type': 'error',
      '@angular-eslint/template/no-any': 'error',
      '@angular-eslint/template/no-non-null-assertion': 'error',
      '@angular-eslint/template/prefer-self-closing-tags': 'error',
    },
  },
  { files: ['src/app/**/*.html'], rules: { 'no-restricted-syntax': ['error', markup] } },
  {
    files: ['src/app/**/*.html'],
    ignores: ['**/*.test.ts/**'],
    rules: { 'no-restricted-syntax': ['error', markup, ...untranslated] },
  },
);
