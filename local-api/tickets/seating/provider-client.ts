// The provider's script. It is sent to the browser as text, so it may use nothing from outside itself.
import type { ChartObject, DesignerSettings, EventManagerOptions } from "../../../src/tickets/seating/chart/seatsio.ts";
import type { ChartSection } from "./charts.ts";

/**
 * A section as the provider's answer carries it. A seat's label is its full name and serves as its
 * id.
 */
export interface ShownSection {
  name: string;
  category: string;
  rows: { label: string; seats: { label: string; status: string }[] }[];
}

/**
 * Defines the global `seatsio` that the pages expect, with one class-like function to pick seats
 * and one to draw a chart. `base` goes in front of all request paths. The imported types vanish
 * from the running code, but a helper or constant outside this function would be missing in the
 * browser.
 */
export function installSeatsio(base: string): void {
  const COLOURS: Record<string, string> = {
    free: "#5fc49b",
    hold: "#e0b52b",
    predefined: "#9b7fe8",
    blocked: "#bf2c2c",
    booked: "#cbc7bd",
  };
  // A status without an entry, such as "blocked", is shown by its own word.
  const NAMES: Record<string, string> = {
    free: "available",
    hold: "in a channel",
    predefined: "invited",
    booked: "sold",
  };
  const CONTROL = "padding:6px 10px;border:1px solid #8b8c90;border-radius:6px;background:#fff;font:inherit";

  function make<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    style: string,
    props: object,
    ...children: (Node | string)[]
  ) {
    // Sets properties and not attributes, which is how `onclick` can take a function.
    const element = Object.assign(document.createElement(tag), props);
    element.style.cssText = style;
    element.append(...children);
    return element;
  }
  const line = (...children: (Node | string)[]) =>
    make("div", "display:flex;flex-wrap:wrap;gap:8px;align-items:end;margin:8px 0", {}, ...children);
  const button = (text: string, onclick: () => void) => make("button", CONTROL, { type: "button", onclick }, text);

  // Also expects JSON in answer to a save; an empty body would count as a failure.
  async function ask(path: string, init?: RequestInit) {
    const answer = await fetch(base + path, init);
    if (!answer.ok) throw new Error(`The provider answered ${answer.status}.`);
    return answer.json();
  }

  // Adds a child of its own to the page's element, so that `destroy` can remove it and leave that
  // element in place.
  const rootIn = (divId: string, style: string) =>
    document
      .getElementById(divId)!
      .appendChild(make("div", `box-sizing:border-box;height:100%;overflow:auto;${style}`, {}));

  // Shows the seats of one event and tells the page about each selection through its callbacks.
  // `selected` holds the ids and `seats` the drawn buttons; colours follow from both in `paint`,
  // which has to run after a change.
  function EventManager(options: EventManagerOptions) {
    const root = rootIn(options.divId, "padding:12px;font-size:13px");
    // Keeps the order of selection, on which the limit in `toggle` relies.
    const selected = new Set(options.selectedObjects);
    const seats = new Map<string, { element: HTMLElement; object: ChartObject }>();

    function paint(): void {
      for (const [id, { element, object }] of seats) {
        element.setAttribute("aria-pressed", String(selected.has(id)));
        element.style.background = selected.has(id) ? "#2b50d6" : (COLOURS[object.status] ?? "");
      }
    }
    function select(id: string): void {
      selected.add(id);
      // Needs a drawn seat, which is why `render` first drops ids that the chart doesn't know.
      options.onObjectSelected(seats.get(id)!.object);
    }
    function deselect(id: string): void {
      selected.delete(id);
      options.onObjectDeselected(seats.get(id)!.object);
    }
    function toggle(ids: string[]): void {
      // A group that is partly selected is completed first; it is cleared only when nothing in it
      // is missing.
      const others = ids.filter((id) => !selected.has(id));
      if (others.length) others.forEach(select);
      else ids.forEach(deselect);
      // Gives up the oldest selections until the limit holds. With a limit of 2 and A-1 and A-2
      // selected, a click on A-3 releases A-1.
      for (const id of selected) if (selected.size > (options.maxSelectedObjects ?? Infinity)) deselect(id);
      paint();
    }
    function rowOf({ category }: ShownSection, row: ShownSection["rows"][number]) {
      const objects = row.seats.map(({ label, status }) => ({ id: label, label, status, category: { key: category } }));
      // Whoever may select even what is sold gets a general admission area with all its places.
      const isWhole =
        row.label === "GA" && objects.every((each) => options.isObjectSelectable({ ...each, status: "booked" }));
      const elements = objects.map((object) => {
        const { id, status } = object;
        const title = `${id}, ${NAMES[status] ?? status}`;
        // In a whole area, a click on one place takes or releases all of them.
        const takes = isWhole ? objects.map((each) => each.id) : [id];
        const props = {
          type: "button",
          title,
          disabled: !options.isObjectSelectable(object),
          onclick: () => toggle(takes),
        };
        const element = make(
          "button",
          "flex:none;width:24px;height:24px;border:2px solid #fff;border-radius:50%",
          props,
        );
        element.setAttribute("aria-label", title);
        // Filled while the rows are built, so it is complete before `render` looks at the
        // selection.
        seats.set(id, { element, object });
        return element;
      });
      // General admission has one long row, which wraps; a real row keeps its width and scrolls.
      const layout = row.label === "GA" ? "flex-wrap:wrap;max-width:520px" : "width:max-content";
      return make(
        "div",
        `display:flex;align-items:center;margin:auto;${layout}`,
        {},
        make("span", "width:28px", {}, row.label),
        ...elements,
      );
    }
    return {
      async render() {
        const headers = { "Secret-Key": options.secretKey };
        const sections: ShownSection[] = await ask(`/events/${encodeURIComponent(options.event)}`, { headers });
        // The page may have called `destroy` while the answer was on its way.
        if (!root.isConnected) return;
        const legend = Object.entries(COLOURS).map(([status, colour]) =>
          make("span", "", {}, make("span", `color:${colour}`, { ariaHidden: "true" }, "● "), NAMES[status] ?? status),
        );
        root.replaceChildren(
          make("div", "display:flex;flex-wrap:wrap;gap:4px 16px;justify-content:center", {}, ...legend),
          ...sections.flatMap((section) => [
            make(
              "p",
              "margin:14px 0 4px;text-align:center;font-weight:600",
              {},
              `${section.name} · ${section.category}`,
            ),
            ...section.rows.map((row) => rowOf(section, row)),
          ]),
        );
        // Brings the page's initial selection in line with the chart. Unknown ids go silently, as
        // there is no object to report, while seats that can't be selected are reported as
        // deselected.
        for (const id of selected) {
          const seat = seats.get(id);
          if (!seat) selected.delete(id);
          else if (!options.isObjectSelectable(seat.object)) deselect(id);
        }
        paint();
      },
      destroy: () => root.remove(),
    };
  }

  // Edits a chart as a plain list of sections. Changes stay in the browser until "Save & exit"
  // sends the whole list, which then replaces nothing piecemeal.
  function SeatingChartDesigner(options: DesignerSettings) {
    const root = rootIn(options.divId, "padding:12px;font-size:14px");
    const path = `/charts/${encodeURIComponent(options.chartKey)}`;
    const headers = { "Secret-Key": options.secretKey };
    const list = make("div", "", {});
    const problem = make("p", "color:#bf2c2c", {});
    let sections: ChartSection[] = [];

    // The one way to alter `sections`, so the list on the page can't fall behind.
    function change(next: ChartSection[]): void {
      sections = next;
      list.replaceChildren(
        ...sections.map((section) => {
          const size = section.rows ? `${section.rows} rows of ${section.seats}` : `${section.seats} standing`;
          // Compares objects and not names, so of two sections with the same label just the chosen
          // one goes.
          const remove = button("Remove", () => change(sections.filter((other) => other !== section)));
          return line(
            make("span", "flex:1;align-self:center", {}, `${section.name} · ${section.category} · ${size}`),
            remove,
          );
        }),
      );
    }
    // The order matters: `add` reads the values by position.
    const inputs = [
      ["Section label", { maxLength: 30 }],
      ["Category", { maxLength: 30 }],
      ["Rows (0: standing)", { type: "number", min: 0, max: 40, value: 4 }],
      ["Seats per row", { type: "number", min: 1, max: 200, value: 10 }],
    ] as const;
    const fields = inputs.map(([, props]) => make("input", `${CONTROL};width:100%`, { ...props, required: true }));
    function add(): void {
      // Stops at the first invalid field, where the browser shows its message.
      if (!fields.every((field) => field.reportValidity())) return;
      const [name = "", category = "", rows, seats] = fields.map(({ value }) => value.trim());
      // Inputs give text, so "0" and "50" become an area of 50 standing places.
      change([...sections, { name, category, rows: Number(rows), seats: Number(seats) }]);
    }
    // Leaves the designer only once the save has succeeded. After a failure the sections remain,
    // and the user can try again.
    const save = () =>
      void ask(path, { method: "PUT", headers, body: JSON.stringify(sections) }).then(
        () => options.onExitRequested(),
        () => (problem.textContent = "The drawing couldn't be saved. Try again."),
      );

    return {
      async render() {
        // Loads the stored sections before anything is shown, so a failed request can't lead to
        // saving an empty list over them.
        change(await ask(path, { headers }));
        const labelled = inputs.map(([text], at) => make("label", "flex:1 1 130px", {}, text, fields[at]!));
        root.replaceChildren(
          line(...labelled, button("Add section", add)),
          list,
          problem,
          line(button("Save & exit", save)),
        );
      },
      destroy: () => root.remove(),
    };
  }

  Object.assign(window, { seatsio: { EventManager, SeatingChartDesigner } });
}
