/** "hello world-wide" as "Hello World-Wide"; the rest of each word stays as it is. */
export const capitalizeWords = (text: string): string =>
  text.replace(/(?<![\p{L}\p{N}_]['’]?)\p{L}/gu, (first) => first.toUpperCase());

/** "event-ops-TEAM" as "Event Ops Team". */
export const titleCaseFromSlug = (slug: string | null | undefined): string =>
  capitalizeWords((slug ?? "").replaceAll("-", " ").toLowerCase());

/** Fills the placeholders of "Hello {name}, {count} new" in turn, whatever their names. */
export function fillPlaceholders(template = "", values: readonly unknown[] = []): string {
  let next = 0;
  return template.replace(/\{.*?\}/g, () => String(values[next++] ?? ""));
}

/** What an HTML fragment says, one line per paragraph. Nothing in it runs or loads. */
export function htmlToText(html: string): string {
  const { body } = new DOMParser().parseFromString(html, "text/html");
  for (const block of body.querySelectorAll("br, p, div, li, h1, h2, h3, h4, h5, h6")) block.after("\n");
  for (const hidden of body.querySelectorAll("script, style")) hidden.remove();
  return (body.textContent ?? "").replace(/\s*\n\s*/g, "\n").trim();
}
