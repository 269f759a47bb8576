/**
 * Builds the scripts that draw embeds in other websites' pages. The embedLoader script reads its
 * own tag before the first await, since currentScript is gone afterwards, and posts the tag's data
 * attributes to startPath. The answer is drawn in a shadow root, which keeps this style and the
 * page's apart; embed.css comes last and can override it. The view decides between selling in
 * place, in a dialog, or only listing rows. The checkout runs in an iframe, and messages count
 * only from that frame's window: they set its height and, after a purchase, redirect or thank.
 * OLDER_LOADER handles its queued calls once KSRWidget is defined.
 */
const STYLE = `
:host { display: block }
* { box-sizing: border-box; font: inherit }
.embed { color: var(--text_color, #1d2026); font: 15px/1.5 system-ui, sans-serif }
button { padding: 10px 20px; border: 0; border-radius: var(--border_radius, 8px); background: var(--primary_color, #2b50d6);
  color: var(--button_text_color, #fff); font-weight: 600; cursor: pointer }
button:focus-visible { outline: 2px solid currentColor; outline-offset: 2px }
.quiet { border: 1px solid currentColor; background: none; color: inherit }
article { display: flex; flex-wrap: wrap; gap: 12px; align-items: center; margin: 0 0 12px; padding: 16px;
  border: 1px solid color-mix(in srgb, var(--text_color, #1d2026) 15%, transparent); border-radius: var(--border_radius, 8px);
  background: var(--background_color, #fff) }
article div { flex: 1 1 200px; min-width: 0; overflow-wrap: anywhere }
b { font-weight: 600 }
small { display: block; color: var(--muted_text_color, #555a65); font-size: 13px }
img { width: 48px; height: 48px; border-radius: 50%; object-fit: cover }
.grid { display: grid; grid-template-columns: repeat(auto-fill, minmax(240px, 1fr)); gap: 12px }
.grid article { margin: 0 }
nav { display: flex; gap: 8px }
iframe { display: block; width: 100%; height: 600px; border: 0 }
dialog { width: min(640px, 100vw - 24px); max-height: calc(100vh - 24px); padding: 12px; border: 0;
  border-radius: var(--border_radius, 8px); background: var(--background_color, #fff); color: inherit; box-shadow: 0 8px 40px #0004 }
dialog::backdrop { background: #0008 }
.close { display: block; margin: 0 0 8px auto; padding: 2px 10px }
.thanks { padding: 24px; text-align: center; white-space: pre-wrap; overflow-wrap: anywhere }`;

/**
 * The script that a site embeds, where it is to sell tickets or to show a line-up. Whatever an organiser wrote is set as
 * text, never as markup.
 */
export const embedLoader = (startPath: string): string => `(async () => {
  const script = document.currentScript;
  const { view = "button", ...about } = script.dataset;
  function add(parent, tag, properties) {
    return parent.appendChild(Object.assign(document.createElement(tag), properties));
  }

  const response = await fetch(new URL("${startPath}", script.src), { method: "POST", body: JSON.stringify({ view, ...about }) });
  const embed = await response.json();
  if (!response.ok) {
    console.warn(embed.message);
    return dispatchEvent(new CustomEvent("widget-refused", { detail: embed.message }));
  }
  const { theme, events, success } = embed;
  const host = document.createElement("div");
  script.after(host);
  const root = host.attachShadow({ mode: "open" });
  add(root, "style", { textContent: ${JSON.stringify(STYLE)} + embed.css });
  const box = add(root, "div", { className: "embed" });
  for (const [name, value] of Object.entries(theme)) if (/_(color|radius)$/.test(name)) box.style.setProperty("--" + name, value);
  const label = theme.button_label || "Buy tickets";

  function checkout(parent, { name, checkout }) {
    const frame = add(parent, "iframe", { src: checkout, title: name });
    addEventListener("message", ({ source, data }) => {
      if (source !== frame.contentWindow || !data?.shop) return;
      frame.style.height = data.shop.height + "px";
      if (!data.shop.isBought) return;
      if (success.mode === "redirect") location.assign(success.url);
      else if (success.message) frame.replaceWith(add(parent, "p", { className: "thanks", role: "status", textContent: success.message }));
    });
  }

  function open(draw) {
    const dialog = add(box, "dialog", { ariaLabel: label, onclose: () => dialog.remove() });
    add(dialog, "button", { className: "close quiet", textContent: "Close", onclick: () => dialog.close() });
    draw(dialog);
    dialog.showModal();
  }

  function list(parent, choose, page = 0) {
    const section = add(parent, "section");
    if (!events.length) add(section, "p", { textContent: "No events are on sale at the moment." });
    for (const event of events.slice(page * embed.perPage, (page + 1) * embed.perPage)) {
      const card = add(section, "article");
      const text = add(card, "div");
      add(text, "b", { textContent: event.name });
      add(text, "small", { textContent: event.about });
      add(card, "button", { textContent: label, onclick: () => choose(event, section) });
    }
    const turn = (textContent, to) =>
      add(nav, "button", { className: "quiet", textContent, onclick: () => (section.remove(), list(parent, choose, to)) });
    const nav = add(section, "nav");
    if (page) turn("Back", page - 1);
    if (events.length > (page + 1) * embed.perPage) turn("More events", page + 1);
  }

  /** The checkout, after the choice of an event where there is one. */
  function sell(parent) {
    if (events.length === 1) return checkout(parent, events[0]);
    list(parent, (event, section) => (section.remove(), checkout(parent, event)));
  }

  if (view === "inline") sell(box);
  else if (view === "listing") list(box, (event) => open((dialog) => checkout(dialog, event)));
  else if (view === "button") add(box, "button", { textContent: label, onclick: () => open(sell) });
  else {
    if (embed.intro) add(box, "p", { textContent: embed.intro });
    const rows = add(box, "div", { className: embed.layout });
    for (const { name, note, about, picture } of embed.rows) {
      const card = add(rows, "article");
      if (picture) add(card, "img", { src: picture, alt: "" });
      const text = add(card, "div");
      add(text, "b", { textContent: name });
      if (note) add(text, "small", { textContent: note });
      add(text, "small", { textContent: about });
    }
  }
})();`;

/** The script of the event form's older snippet, whose calls wait in a queue until it is there. */
export const OLDER_LOADER = `{
  const waiting = window._ksrWidgetQueue ?? [];
  window.KSRWidget = function ({ event, domain }) {
    const frame = document.createElement("iframe");
    frame.src = domain + "/event/" + encodeURIComponent(event) + "?utm_medium=embed&utm_source=" + location.hostname;
    frame.title = "Tickets";
    frame.style = "width: 100%; height: 600px; border: 0";
    addEventListener("message", ({ source, data }) => {
      if (source === frame.contentWindow && data?.shop) frame.style.height = data.shop.height + "px";
    });
    document.getElementById("ksr-container").append(frame);
  };
  for (const options of waiting.splice(0)) new KSRWidget(options);
}`;
