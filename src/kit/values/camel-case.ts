/** A server's code as a text key, "not_ready" as "notReady"; also a CSS property as React names it. */
export const camelCase = (code: string): string =>
  code.replaceAll(/[_-](.)/g, (_, first: string) => first.toUpperCase());
