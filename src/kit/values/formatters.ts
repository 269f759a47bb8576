// Formatters are made once per locale and options: making one costs far more than using it.

function once<Format, Options>(
  make: (locale: string | undefined, options: Options | undefined) => Format,
  /** What else a formatter depends on. */
  surroundings?: (options: Options | undefined) => unknown,
) {
  const made = new Map<string, Format>();
  return (locale?: string, options?: Options): Format => {
    const key = `${locale} ${JSON.stringify([options, surroundings?.(options)])}`;
    const known = made.get(key);
    if (known) return known;
    const format = make(locale, options);
    made.set(key, format);
    return format;
  };
}

export const numberFormat = once<Intl.NumberFormat, Intl.NumberFormatOptions>(
  (locale, options) => new Intl.NumberFormat(locale, options),
);

/** A formatter keeps the computer's time zone, which may change while the dashboard is open, as after a flight. */
function viewersOffsets(): number[] {
  const year = new Date().getFullYear();
  return [0, 6].map((month) => new Date(year, month).getTimezoneOffset());
}

export const dateFormat = once<Intl.DateTimeFormat, Intl.DateTimeFormatOptions>(
  (locale, options) => new Intl.DateTimeFormat(locale, options),
  (options) => !options?.timeZone && viewersOffsets(),
);
