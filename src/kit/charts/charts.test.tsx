/*
 * Renders chart components with real texts and checks what a reader or screen reader gets from
 * them. `donutFigureText` is called directly, as it returns plain text.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, it, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { ChartLegendItem } from "./ChartLegendItem";
import { donutFigureText } from "./DonutTooltip";
import { RankTrack } from "../classic/charts/RankTrack";
import { SeriesChart } from "./SeriesChart";
import { SplitBar } from "./SplitBar";

const wrapper = withTexts(await loadTexts());
/**
 * Serves both as the test's options and as those of the `findBy` queries, because lazy parts and
 * animations take time to settle.
 */
const patient = { timeout: 10_000 };

it("reads a chart's values with the arrow keys, and skips those that are missing", patient, async () => {
  // A simulated DOM does no layout, and the chart draws nothing until its width is above 0.
  vi.spyOn(HTMLElement.prototype, "getBoundingClientRect").mockReturnValue(new DOMRect(0, 0, 600, 260));
  const data = [
    { day: "Friday", online: 1200, door: "35" },
    { day: "Saturday", online: 900, door: null },
  ];
  // `as const` keeps the keys as literals, which the series type requires to match the row's
  // fields.
  const series = [
    { key: "online", name: "Online" },
    { key: "door", name: "Door" },
  ] as const;
  render(<SeriesChart data={data} xKey="day" series={series} />, { wrapper });
  const told = (await screen.findByRole("figure", { name: /^Online, Door/ }, patient)).querySelector("[aria-live]");

  await userEvent.keyboard("{Tab}{ArrowRight}");
  expect(told?.textContent).toBe("FridayOnline1,200Door35");
  // The second press goes past the last category and stays there. Saturday's door value is null,
  // so its line is missing.
  await userEvent.keyboard("{ArrowRight}{ArrowRight}");
  expect(told?.textContent).toBe("SaturdayOnline900");
  await userEvent.tab();
  expect(told?.textContent).toBe("");
});

it("counts a legend's amount up to its rounded figure", patient, async () => {
  render(<ChartLegendItem color="red" value="€1,234.56" percent="40%" label="Online" />);
  expect(await screen.findByText("€ 1,235", {}, patient)).toBeTruthy();
});

// With a total of 0 there is no percentage to work out, so it is left out even when asked for.
it.each([
  [{ value: 1, total: 8, hintLabel: () => "check-in" }, "1 check-in"],
  [{ value: 3, total: 8, hintLabel: () => "Gäste", showPercentage: true }, "3 Gäste (37.5%)"],
  [{ value: 0, total: 0, showPercentage: true }, "0"],
])("tells a donut's segment %o", (figure, text) => {
  expect(donutFigureText(figure)).toBe(text);
});

it("shares a bar equally when nothing has weight", () => {
  // Neither 0 nor −4 counts as weight, which leaves a total of zero.
  const segments = [0, -4].map((weight) => ({ id: String(weight), weight, label: "" }));
  render(<SplitBar ariaLabel="Budget" segments={segments} />);
  expect(screen.getAllByTestId(/split-segment/).map(({ style }) => style.width)).toEqual(["50%", "50%"]);
});

it("names both ranks, and marks the track's end when one lies beyond it", () => {
  // The rank is rounded in the name, while the track shows "#30+" for a rank past its end. The
  // competitor has no rank and is read as a dash.
  render(<RankTrack ownedRank={42.25} ownedLabel="You" competitorLabel="Dock Club" topLabel="Top three" />);
  expect(screen.getByRole("img", { name: "Top three; You #42.3; Dock Club —" }).textContent).toContain("#30+");
});
