const BLACK = /^(black|windowtext|rgb\(0, 0, 0\))$/i;
const WHITE = /^(white|transparent|rgb\(255, 255, 255\)|rgba\(0, 0, 0, 0\))$/i;

/** Word processors send the colours of their own paper along, and pictures by their address on the writer's disk. */
export function cleanPastedHtml(html: string): string {
  const template = document.createElement("template");
  template.innerHTML = html;
  for (const picture of template.content.querySelectorAll("img[src^='file:' i]")) picture.remove();
  for (const { style } of template.content.querySelectorAll<HTMLElement>("[style]")) {
    if (BLACK.test(style.color)) style.removeProperty("color");
    if (WHITE.test(style.backgroundColor)) style.removeProperty("background-color");
  }
  return template.innerHTML;
}
