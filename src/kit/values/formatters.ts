// Formatters are made once per locale and options: making one costs far more than using it.

function once<Format, Options>(make: (locale: string | undefined, options: Options | undefined) => Format) {
  const made = new Map<string, Format>();
  return (locale?: string, options?: Options): Format => {
    const key = `${locale} ${JSON.stringify(options)}`;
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

export const dateFormat = once<Intl.DateTimeFormat, Intl.DateTimeFormatOptions>(
  (locale, options) => new Intl.DateTimeFormat(locale, options),
);
