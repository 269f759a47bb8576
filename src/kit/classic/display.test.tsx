/*
 * Checks the exact text that the classic display components and the separator helper produce, and
 * how the deactivation dialog and the tab view react to a user. The two tables hold one expected
 * text per case; the last two tests act through `userEvent` and watch mock handlers. The renders
 * share `wrapper`, which is built once from the loaded texts.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, it, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { formatNumberWithSeparators } from "./number-separators";
import { Address } from "../values/Address";
import { Currency } from "./Currency";
import { DateLabel } from "../display/DateLabel";
import { ModalDeactivate } from "./ModalDeactivate";
import { Pane, TabView } from "./TabView";

const wrapper = withTexts(await loadTexts());
const venue = { displayName: "Lantern Hall", street: "Wijnhaven", city: "Rotterdam", postalCode: "3011" };

// Amounts are in the currency's smallest unit: 123456 in EUR is 1234.56, while 1500 in JPY stays
// 1500, as the yen has no decimals. A date with a time is read as UTC and moved to `tz`, so 20:00
// on 5 March becomes 05:00 on 6 March in Tokyo. A date without a time isn't moved, and a text that
// is no date writes nothing.
it.each([
  ["EUR 1.234,56", <Currency key="" value={123456} code="EUR" />],
  ["$ -0.05", <Currency key="" value={-5} symbol="$" />],
  ["JPY 1,500", <Currency key="" value={1500} code="JPY" />],
  ["Lantern Hall, Rotterdam", <Address key="" {...venue} />],
  ["Lantern Hall, Wijnhaven, Rotterdam 3011", <Address key="" {...venue} type="full" />],
  ["06/03/2027", <DateLabel key="" value="2027-03-05 20:00:00" tz="Asia/Tokyo" format="L" />],
  ["5 March 2027", <DateLabel key="" value="2027-03-05" tz="America/Chicago" format="LL" />],
  [
    "Sat 6 Mar 2027, 05:05",
    <DateLabel key="" value="2027-03-05 20:05:00" tz="Asia/Tokyo" format="ddd D MMM YYYY, HH:mm" />,
  ],
  ["", <DateLabel key="" value="soon" />],
])("writes '%s'", (text, label) => {
  expect(render(label, { wrapper }).container.textContent).toBe(text);
});

// `float: false` cuts the decimals off, so 1234567.9 keeps its 7, whereas `floatPrecision: 0`
// rounds 999.5 up. A negative that rounds to zero loses its sign.
it.each([
  [{ value: -1234.5 }, "-1,234.50"],
  [{ value: 1234567.9, float: false }, "1,234,567"],
  [{ value: 999.5, floatPrecision: 0 }, "1,000"],
  [{ value: -0.001 }, "0.00"],
])("separates %o", (number, text) => {
  expect(formatNumberWithSeparators(number)).toBe(text);
});

it("confirms with the item in question, and can't be left while that runs", async () => {
  const handlers = { handleDeactivate: vi.fn(), handleCancelDeactivate: vi.fn() };
  const { rerender } = render(<ModalDeactivate deleting="EARLY10" {...handlers} />, { wrapper });
  await userEvent.click(screen.getByRole("button", { name: "Delete" }));
  expect(handlers.handleDeactivate).toHaveBeenCalledWith("EARLY10");
  // The same dialog is drawn again as busy, so the Escape that follows must not reach the cancel
  // handler.
  rerender(<ModalDeactivate deleting="EARLY10" isLoading {...handlers} />);
  await userEvent.keyboard("{Escape}");
  expect(handlers.handleCancelDeactivate).not.toHaveBeenCalled();
});

it("shows every pane under the first tab, and one under its own", async () => {
  const onSelectTab = vi.fn();
  render(
    <TabView all onSelectTab={onSelectTab}>
      <Pane title="Tickets">A</Pane>
      <Pane title="Add-ons">B</Pane>
    </TabView>,
    { wrapper },
  );
  expect(screen.getByRole("tabpanel").textContent).toBe("AB");
  await userEvent.click(screen.getByText("Add-ons"));
  expect(screen.getByRole("tabpanel").textContent).toBe("B");
  expect(onSelectTab).toHaveBeenCalledWith(2);
});
