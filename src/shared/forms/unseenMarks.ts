/**
 * Marks without a width, and blanks that don't break at the ends. They come along when a text is copied from a chat, a
 * mail or the phone's contacts. The joiners of Indian scripts aren't among them.
 */
const UNSEEN = /[\u00ad\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]|^\u00a0+|\u00a0+$/g

export const withoutUnseen = (text: string) => text.replace(UNSEEN, '')
