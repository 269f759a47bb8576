// The provider's script. It is sent to the browser as text, so it may use nothing from outside itself.
import type { SeatCharts } from "../../../src/tickets/seating/chart/chart-script.ts";
import type { ChartSection } from "./charts.ts";

export interface ShownSection {
  name: string;
  category: string;
  rows: { label: string; seats: { label: string; status: string }[] }[];
}

export function installSeatCharts(base: string): void {
  const COLOURS: Record<string, string> = {
    available: "#5fc49b",
    hold: "#e0b52b",
    predefined: "#9b7fe8",
    blocked: "#bf2c2c",
    booked: "#cbc7bd",
  };
  const NAMES: Record<string, string> = { hold: "in a channel", predefined: "invited", booked: "sold" };
  const CONTROL = "padding:6px 10px;border:1px solid #8b8c90;border-radius:6px;background:#fff;font:inherit";

  function make<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    style: string,
    props: object,
    ...children: (Node | string)[]
  ) {
    const element = Object.assign(document.createElement(tag), props);
    element.style.cssText = style;
    element.append(...children);
    return element;
  }
  const line = (...children: (Node | string)[]) =>
    make("div", "display:flex;flex-wrap:wrap;gap:8px;align-items:end;margin:8px 0", {}, ...children);
  const button = (text: string, onclick: () => void) => make("button", CONTROL, { type: "button", onclick }, text);

  async function ask(path: string, init?: RequestInit) {
    const answer = await fetch(base + path, init);
    if (!answer.ok) throw new Error(`The provider answered ${answer.status}.`);
    return answer.json();
  }

  const showChart: SeatCharts["showChart"] = (container, options) => {
    const root = container.appendChild(make("div", "overflow:auto;padding:12px;font-size:13px", {}));
    const selected = new Set(options.selected);
    const buttons = new Map<
      string,
      { element: HTMLElement; id: string; label: string; category: string; status: string }
    >();

    function paint(): void {
      for (const { element, id, status } of buttons.values()) {
        element.setAttribute("aria-pressed", String(selected.has(id)));
        element.style.background = selected.has(id) ? "#2b50d6" : (COLOURS[status] ?? "");
      }
    }
    function report(): void {
      const seats = [...selected].flatMap((id) => buttons.get(id) ?? []);
      options.onSelectionChange(seats.map(({ id, label, category, status }) => ({ id, label, category, status })));
    }
    function toggle(ids: string[]): void {
      if (ids.every((id) => selected.has(id))) for (const id of ids) selected.delete(id);
      else for (const id of ids) selected.add(id);
      for (const id of selected) if (selected.size > (options.maxSelected ?? Infinity)) selected.delete(id);
      paint();
      report();
    }
    function rowOf({ category }: ShownSection, row: ShownSection["rows"][number]) {
      const open = row.seats.flatMap(({ label, status }) => (options.selectable.includes(status) ? label : []));
      const seats = row.seats.map(({ label, status }) => {
        const title = `${label}, ${NAMES[status] ?? status}`;
        const takes = row.label === "GA" && options.takesWholeAreas ? open : [label];
        const props = { type: "button", title, disabled: !open.includes(label), onclick: () => toggle(takes) };
        const element = make(
          "button",
          "flex:none;width:24px;height:24px;border:2px solid #fff;border-radius:50%",
          props,
        );
        element.setAttribute("aria-label", title);
        buttons.set(label, { element, id: label, label, category, status });
        return element;
      });
      const layout = row.label === "GA" ? "flex-wrap:wrap;max-width:520px" : "width:max-content";
      return make(
        "div",
        `display:flex;align-items:center;margin:auto;${layout}`,
        {},
        make("span", "width:28px", {}, row.label),
        ...seats,
      );
    }
    async function refresh(): Promise<void> {
      const sections: ShownSection[] = await ask(`/events/${encodeURIComponent(options.chartEventId)}`);
      if (!root.isConnected) return;
      buttons.clear();
      const legend = Object.entries(COLOURS).map(([status, colour]) =>
        make("span", "", {}, make("span", `color:${colour}`, { ariaHidden: "true" }, "● "), NAMES[status] ?? status),
      );
      root.replaceChildren(
        make("div", "display:flex;flex-wrap:wrap;gap:4px 16px;justify-content:center", {}, ...legend),
        ...sections.flatMap((section) => [
          make("p", "margin:14px 0 4px;text-align:center;font-weight:600", {}, `${section.name} · ${section.category}`),
          ...section.rows.map((row) => rowOf(section, row)),
        ]),
      );
      const { size } = selected;
      for (const id of selected) if (!options.selectable.includes(buttons.get(id)?.status ?? "")) selected.delete(id);
      paint();
      if (size) report();
    }
    return {
      refresh,
      clearSelection: () => toggle([...selected]),
      destroy: () => root.remove(),
    };
  };

  const showDesigner: SeatCharts["showDesigner"] = (container, options) => {
    const root = container.appendChild(make("div", "padding:12px;font-size:14px", {}));
    const [path, headers] = [
      `/charts/${encodeURIComponent(options.chartKey)}`,
      { "Designer-Key": options.designerKey },
    ];
    const list = make("div", "", {});
    const problem = make("p", "color:#bf2c2c", {});
    let sections: ChartSection[] = [];

    function change(next: ChartSection[]): void {
      sections = next;
      list.replaceChildren(
        ...sections.map((section) => {
          const size = section.rows ? `${section.rows} rows of ${section.seats}` : `${section.seats} standing`;
          const remove = button("Remove", () => change(sections.filter((other) => other !== section)));
          return line(
            make("span", "flex:1;align-self:center", {}, `${section.name} · ${section.category} · ${size}`),
            remove,
          );
        }),
      );
    }
    const inputs = [
      ["Section label", { maxLength: 30 }],
      ["Category", { maxLength: 30 }],
      ["Rows (0: standing)", { type: "number", min: 0, max: 40, value: 4 }],
      ["Seats per row", { type: "number", min: 1, max: 200, value: 10 }],
    ] as const;
    const fields = inputs.map(([, props]) => make("input", `${CONTROL};width:100%`, { ...props, required: true }));
    function add(): void {
      if (!fields.every((field) => field.reportValidity())) return;
      const [name = "", category = "", rows, seats] = fields.map(({ value }) => value.trim());
      change([...sections, { name, category, rows: Number(rows), seats: Number(seats) }]);
    }
    const save = () =>
      void ask(path, { method: "PUT", headers, body: JSON.stringify(sections) }).then(
        () => options.onExitRequested(),
        () => (problem.textContent = "The drawing couldn't be saved. Try again."),
      );

    return {
      async refresh() {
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
  };

  Object.assign(window, { seatCharts: { showChart, showDesigner } });
}
