/*
 * Serves a page on which sections of seats are added, removed and drawn on a canvas, while the
 * document itself lives with the page that frames it. The framing page starts by posting
 * SEND_DATA; the script takes over the document, remembers the sender's origin as the address for
 * its answers and unlocks the tool. From then on each change redraws the room and posts both
 * document and picture. Saving posts the picture first and the document last, in the SAVE_AND_EXIT
 * message.
 */
import { html, raw } from "hono/html";
import type { Api } from "../api.ts";
import { inlineScript, outsidePage } from "../outside/frame.ts";

export const SEAT_MAP_CREATOR_PATH = "/_outside/seat-map-creator";

/**
 * One column on narrow screens, two from 800 pixels. The limit on the canvas scales only how it is
 * shown; its own pixels, and so the picture sent, keep their full size.
 */
const style = `
main { max-width: 1100px }
.tool { display: grid; gap: 0 16px; align-items: start }
@media (min-width: 800px) { .tool { grid-template-columns: 300px 1fr } }
.pair, li { display: flex; gap: 8px; align-items: center }
.pair > *, li span { flex: 1; overflow-wrap: anywhere }
ul { margin: 0; padding: 0 } li { margin-top: 8px } li button { width: auto; padding: 4px 10px }
canvas { display: block; max-width: 100%; margin: auto }`;

// The document is `{ sections: [{ name, rows, seats }] }`; what else it has is kept as it is.
// Only the page that framed this one is heard and answered.
const script = `
const SEAT = 22, COLOURS = ["#2b50d6", "#0f8a6a", "#c9731a", "#8a4bd0"];
const [form, list, canvas] = ["form", "ul", "canvas"].map((name) => document.querySelector(name));
let sections = [], rest, dashboard;
const tell = (message) => dashboard && parent.postMessage(JSON.stringify(message), dashboard);

function draw() {
  canvas.width = Math.max(16, ...sections.map(({ seats }) => seats)) * SEAT + 48;
  canvas.height = sections.reduce((height, { rows }) => height + rows * SEAT + 40, 72);
  const pen = canvas.getContext("2d"), middle = canvas.width / 2;
  Object.assign(pen, { font: "600 13px system-ui, sans-serif", textAlign: "center", fillStyle: "#e4e1da" });
  pen.fillRect(middle - 110, 8, 220, 36);
  pen.fillStyle = "#555a65";
  pen.fillText("Stage", middle, 31);
  let top = 76;
  sections.forEach(({ name, rows, seats }, index) => {
    pen.fillStyle = COLOURS[index % COLOURS.length];
    pen.fillText(name, middle, top);
    for (let place = 0; place < rows * seats; place++) {
      pen.beginPath();
      pen.arc(middle + ((place % seats) - (seats - 1) / 2) * SEAT, top + 20 + Math.floor(place / seats) * SEAT, 8, 0, 7);
      pen.fill();
    }
    top += rows * SEAT + 40;
  });
  list.replaceChildren(...sections.map((section) => {
    const [item, text, remove] = ["li", "span", "button"].map((name) => document.createElement(name));
    text.textContent = section.name + ": " + section.rows * section.seats + " seats";
    Object.assign(remove, { textContent: "Remove", className: "quiet", type: "button" });
    remove.onclick = () => change(sections.filter((other) => other !== section));
    item.append(text, remove);
    return item;
  }));
}

function change(next) {
  sections = next;
  draw();
  tell({ type: "SEND_JSON_DATA", data: { ...rest, sections } });
  tell({ type: "SEND_IMAGE", image: canvas.toDataURL() });
}

addEventListener("message", ({ source, origin, data }) => {
  if (source !== parent || source === window) return;
  const message = JSON.parse(data);
  if (message.type !== "SEND_DATA") return;
  dashboard = origin;
  ({ sections = [], ...rest } = message.data ?? {});
  draw();
  document.querySelector(".tool").inert = false;
});
form.onsubmit = (event) => {
  event.preventDefault();
  const { name, rows, seats } = Object.fromEntries(new FormData(form));
  change([...sections, { name, rows: Number(rows), seats: Number(seats) }]);
  form.reset();
};
document.getElementById("exit").onclick = () => tell({ type: "EXIT" });
document.getElementById("save").onclick = () => {
  tell({ type: "SEND_IMAGE", image: canvas.toDataURL() });
  tell({ type: "SAVE_AND_EXIT", data: { ...rest, sections } });
};`;

/**
 * The style goes through raw because html would escape its ">" signs. `inert` keeps the tool
 * locked until the first SEND_DATA, and so for good when the page is opened outside a frame. "Add
 * section" submits the form, so the browser applies the limits on rows and seats before the script
 * reads them; the other two buttons stand outside the form. With the preset 4 rows of 12, the
 * canvas is 16 * 22 + 48 = 400 wide and 72 + 4 * 22 + 40 = 200 high.
 */
const tool = html`${raw(`<style>${style}</style>`)}
  <div class="tool" inert>
    <div>
      <form>
        <label>Section name <input name="name" required maxlength="40" /></label>
        <div class="pair">
          <label>Rows <input name="rows" type="number" min="1" max="40" value="4" required /></label>
          <label>Seats per row <input name="seats" type="number" min="1" max="60" value="12" required /></label>
        </div>
        <button class="quiet">Add section</button>
        <ul></ul>
      </form>
      <div class="card pair">
        <button id="exit" class="quiet">Exit</button>
        <button id="save">Save and exit</button>
      </div>
    </div>
    <div class="card"><canvas role="img" aria-label="The room"></canvas></div>
  </div>
  ${inlineScript(script)}`;

/** Plays the seat-map creator: the tool that the dashboard shows in a frame and exchanges messages with. */
export function addSeatMapCreator({ app }: Api): void {
  // The same page answers every request, as the seat map itself arrives later by message and isn't
  // part of it.
  app.get(SEAT_MAP_CREATOR_PATH, (c) => c.html(outsidePage("Seat map creator", tool, { isFramed: true })));
}
