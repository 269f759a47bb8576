/**
 * Builds a browser script as one string, with the styles embedded as a JSON literal so that their
 * quotes and line breaks survive. The script reads its key or preview from its own tag before the
 * first await, because `document.currentScript` is null afterwards. It posts to `start` beside its
 * own address; a refusal becomes a `widget-refused` event and nothing is drawn. Otherwise the chat
 * is built in a shadow root, out of reach of the host page's selectors. Each message goes to
 * `chat` with the `about` of the latest reply. Backslashes are doubled here so that one reaches
 * the browser.
 */
const STYLE = `
* { box-sizing: border-box; font: inherit }
.concierge { position: fixed; bottom: 16px; z-index: 2147483000; display: flex; flex-direction: column; gap: 12px;
  color: var(--text_color, #1d2026); font-size: 14px; line-height: 20px }
.concierge.bottom-right { right: 16px; align-items: end }
.concierge.bottom-left { left: 16px; align-items: start }
.chat { display: flex; flex-direction: column; width: min(380px, 100vw - 32px); height: min(560px, 100vh - 88px); overflow: hidden;
  border-radius: var(--border_radius, 12px); background: var(--background_color, #fff); box-shadow: 0 8px 32px #0003 }
[hidden] { display: none !important }
header, .bubble, .visitor, form button { background: var(--primary_color, #2b50d6); color: var(--on_primary, #fff) }
header { padding: 12px 16px }
header b { display: block; font-weight: 600 }
.messages { display: flex; flex: 1; flex-direction: column; gap: 8px; padding: 16px; overflow-y: auto }
.messages p { max-width: 85%; margin: 0; padding: 8px 12px; border-radius: var(--border_radius, 12px); white-space: pre-wrap; overflow-wrap: anywhere }
.answer { align-self: start; background: var(--surface_color, #f3f1ed) }
.visitor { align-self: end }
.notice { align-self: center; color: var(--muted_text_color, #555a65) }
.chips, form { display: flex; flex-wrap: wrap; gap: 6px; padding: 0 16px 12px }
button { padding: 8px 14px; border: 0; border-radius: 99px; cursor: pointer }
.bubble { padding: 12px 18px; font-weight: 600 }
.chips button { padding: 4px 10px; border: 1px solid var(--accent_color, #bbbff4); background: none; color: inherit }
input { flex: 1; min-width: 0; padding: 8px 12px; border: 1px solid var(--muted_text_color, #555a65); border-radius: 99px; background: none; color: inherit }
input::placeholder { color: var(--muted_text_color, #555a65) }`;

/** The script that a site embeds. Whatever the organiser or a visitor wrote is set as text, never as markup. */
export const LOADER = `(async () => {
  const { src, dataset: { key, preview } } = document.currentScript;
  async function ask(name, more) {
    const response = await fetch(new URL(name, src), { method: "POST", body: JSON.stringify({ key, preview, ...more }) });
    const answer = await response.json();
    if (!response.ok) throw new Error(answer.message);
    return answer;
  }
  function add(parent, tag, properties) {
    return parent.appendChild(Object.assign(document.createElement(tag), properties));
  }

  let widget;
  try {
    widget = await ask("start");
  } catch (refusal) {
    return dispatchEvent(new CustomEvent("widget-refused", { detail: refusal.message }));
  }
  const { theme } = widget;
  const root = add(document.body, "div").attachShadow({ mode: "open" });
  add(root, "style", { textContent: ${JSON.stringify(STYLE)} + widget.css });
  const box = add(root, "div", { className: "concierge " + (theme.position === "bottom-left" ? "bottom-left" : "bottom-right") });
  for (const [name, value] of Object.entries(theme)) if (/_(color|radius)$/.test(name)) box.style.setProperty("--" + name, value);
  if (theme.inherit_host_styles) {
    const { color, backgroundColor } = getComputedStyle(document.body);
    box.style.setProperty("--text_color", color);
    if (backgroundColor !== "rgba(0, 0, 0, 0)") box.style.setProperty("--background_color", backgroundColor);
  } else box.style.fontFamily = theme.font_family ?? "";

  const chat = add(box, "section", { className: "chat", ariaLabel: "Chat", hidden: !preview });
  const header = add(chat, "header");
  const [red, green, blue] = getComputedStyle(header).backgroundColor.match(/\\d+/g) ?? [];
  if (0.299 * red + 0.587 * green + 0.114 * blue > 160) box.style.setProperty("--on_primary", "#000");
  add(header, "b", { textContent: theme.header_title || widget.title });
  add(header, "span", { textContent: theme.header_subtitle ?? "" });
  const messages = add(chat, "div", { className: "messages", role: "log" });
  const chips = add(chat, "div", { className: "chips" });
  const form = add(chat, "form");
  const input = add(form, "input", { ariaLabel: "Message", placeholder: "Ask a question" });
  add(form, "button", { textContent: "Send" });
  const bubble = add(box, "button", { className: "bubble", textContent: theme.bubble_label || "Chat with us" });

  function say(className, textContent) {
    add(messages, "p", { className, textContent });
    messages.scrollTop = messages.scrollHeight;
  }
  let about;
  function send(message) {
    say("visitor", message);
    chips.hidden = !widget.keepsSuggestions;
    ask("chat", { message, about }).then(
      (reply) => {
        about = reply.about;
        say("answer", reply.answer);
      },
      (refusal) => say("notice", refusal.message),
    );
  }
  if (widget.welcome) say("answer", widget.welcome);
  for (const text of widget.suggestions) add(chips, "button", { textContent: text, onclick: () => send(text) });
  bubble.onclick = () => {
    chat.hidden = !chat.hidden;
    input.focus();
  };
  form.onsubmit = (event) => {
    event.preventDefault();
    if (input.value.trim()) send(input.value);
    input.value = "";
  };
})();`;
