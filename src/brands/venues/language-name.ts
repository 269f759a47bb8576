/**
 * Gives a language's name in the given locale; "pt_BR" is looked up as "pt-BR", and a code that
 * `Intl` rejects comes back unchanged.
 */
export function languageName(code: string, locale: string): string {
  try {
    return new Intl.DisplayNames(locale, { type: "language" }).of(code.replace("_", "-")) ?? code;
  } catch {
    return code;
  }
}
