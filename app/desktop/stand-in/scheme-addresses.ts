// Chromium can't be taught a scheme, so the pages of a registered one live on an https origin of their own:
// `scheme://host/path` is `https://host.scheme/path` there. The shell sees the scheme's own form only.
export const schemes = new Set<string>();

export const schemeOf = (url: string): string => url.slice(0, Math.max(0, url.indexOf(":")));

export function toChromium(url: string): string {
  const [, scheme = "", host, rest] = /^([^:]+):\/\/([^/?#]*)(.*)$/s.exec(url) ?? [];
  return schemes.has(scheme) ? `https://${host}.${scheme}${rest}` : url;
}

export function toShell(url: string): string {
  const [, host, scheme = "", rest] = /^https:\/\/([^/?#]*)\.([^./?#]+)(.*)$/s.exec(url) ?? [];
  return schemes.has(scheme) ? `${scheme}://${host}${rest}` : url;
}
