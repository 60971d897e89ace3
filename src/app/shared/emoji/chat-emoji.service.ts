import { Service } from '@angular/core';

// `>:(` must be replaced before `:(`, because the longer emoticon contains the shorter one.
const EMOTICONS: [RegExp, string][] = [
  [/>:\(/g, '😠'],
  [/:-?\)/g, '🙂'],
  [/:-?\(/g, '🙁'],
  [/(?<![\p{L}\p{N}]):D|:-D/giu, '😄'],
  [/;-?\)/g, '😉'],
  [/(?<![\p{L}\p{N}]):P/giu, '😛'],
  [/(?<![\p{L}\p{N}]):O/giu, '😮'],
  [/:'\)/g, '😂'],
  [/<3/g, '\u2764\uFE0F'],
];

@Service()
export class ChatEmojiService {
  replaceTextWithEmojis(text: string): string {
    return EMOTICONS.reduce((result, [emoticon, emoji]) => result.replace(emoticon, emoji), text);
  }
}
