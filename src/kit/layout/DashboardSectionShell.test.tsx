/*
 * Tests DashboardSectionShell through what a user can find by role: buttons, menu entries, tabs,
 * headings and panels. Each test renders the shell in a memory router, because the chosen tab is
 * read from and written to the address. They cover how secondary actions fold into a menu, how
 * tabs keep or lose their content, how a nested shell hands its header to the outer one, and what
 * happens to the query string.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ReactNode } from "react";
import { MemoryRouter, useLocation } from "react-router";
import { afterEach, expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { DashboardSectionShell } from "./DashboardSectionShell";

// Awaited at module level, so the texts are there before the first test looks for a name such as
// "More actions".
await loadTexts();
afterEach(() => void vi.unstubAllGlobals());

const show = (page: ReactNode, address = "/") => render(<MemoryRouter initialEntries={[address]}>{page}</MemoryRouter>);
/**
 * Prefers the aria-label, so a button labelled that way is listed by its label. The queryAll
 * variant gives an empty list when nothing matches, which the row without menu entries relies on.
 */
const namesOf = (role: string) =>
  screen.queryAllByRole(role).map((one) => one.getAttribute("aria-label") ?? one.textContent);

// Columns are window width, action labels, expected buttons and expected menu entries. Of four
// actions at 1440 px two stay buttons and two fold away; at 380 px both of two do.
test.each([
  [1440, ["Export", "Print"], ["Export", "Print"], []],
  [1440, ["Export", "Print", "Share", "Archive"], ["Export", "Print", "More actions"], ["Share", "Archive"]],
  [380, ["Export", "Print"], ["More actions"], ["Export", "Print"]],
])("at %i px the secondary actions %j are buttons or fold into a menu", async (width, labels, buttons, entries) => {
  // Set before rendering, so the first render already sees this width.
  vi.stubGlobal("innerWidth", width);
  const onClick = vi.fn();
  // The leading false stands for an action left out by a condition, and must produce neither
  // button nor entry.
  show(
    <DashboardSectionShell title="Orders" secondaryActions={[false, ...labels.map((label) => ({ label, onClick }))]} />,
  );
  expect(namesOf("button")).toEqual(buttons);
  // The last button is either the menu's opener or, without a menu, the action "Print" itself.
  // Either way the handler ends up called exactly once.
  await userEvent.click(screen.getAllByRole("button").at(-1)!);
  expect(namesOf("menuitem")).toEqual(entries);
  if (entries.length) await userEvent.click(screen.getAllByRole("menuitem")[0]!);
  expect(onClick).toHaveBeenCalledOnce();
});

test("the address chooses the tab, a kept tab holds its input, and a broken one leaves the page usable", async () => {
  // React logs errors thrown while rendering, and the broken tab throws on purpose.
  vi.spyOn(console, "error").mockImplementation(() => {});
  const Broken = () => {
    throw new Error("No figures");
  };
  const tabs = [
    { value: "figures", label: "Figures", content: <Broken /> },
    { value: "settings", label: "Settings", content: <input aria-label="Name" />, keepAlive: true },
  ];
  show(<DashboardSectionShell title="Tickets" tabs={tabs} />, "/?tab=settings");
  await userEvent.type(screen.getByRole("textbox"), "Balcony");
  await userEvent.click(screen.getByRole("tab", { name: "Figures" }));
  expect(screen.getByRole("alert").textContent).toContain("No figures");
  await userEvent.click(screen.getByRole("tab", { name: "Settings" }));
  expect(screen.getByRole<HTMLInputElement>("textbox").value).toBe("Balcony");
});

test("the open tab brings its subtitle and buttons to the title of the page", async () => {
  const view = (name: string) => (
    <DashboardSectionShell title={name} subtitle={`About ${name}`} actions={<button type="button">Add {name}</button>}>
      List of {name}
    </DashboardSectionShell>
  );
  const tabs = ["traders", "pitches"].map((value) => ({ value, label: value, content: view(value) }));
  show(<DashboardSectionShell title="Site" tabs={tabs} />);
  await userEvent.click(screen.getByRole("tab", { name: "pitches" }));
  // The header's text runs together from the outer title, the inner subtitle and the inner button.
  // The inner title "pitches" isn't among them.
  expect(screen.getByRole("heading", { level: 1 }).closest("header")?.textContent).toBe("SiteAbout pitchesAdd pitches");
  expect(screen.getByRole("tabpanel").textContent).toBe("List of pitches");
});

test("under a parameter of its own, the first tab leaves the address as it was", async () => {
  const tabs = ["Bookings", "Gate"].map((label) => ({ value: label.toLowerCase(), label, content: label }));
  function Search() {
    // An output element has the implicit role "status", by which the test reads the current query
    // string.
    return <output>{useLocation().search}</output>;
  }
  show(
    <>
      <DashboardSectionShell title="Arrivals" tabs={tabs} tabsParameter="view" />
      <Search />
    </>,
    "/?day=2",
  );
  const address = () => screen.getByRole("status").textContent;
  await userEvent.click(screen.getByRole("tab", { name: "Gate" }));
  expect(address()).toBe("?day=2&view=gate");
  await userEvent.click(screen.getByRole("tab", { name: "Bookings" }));
  // Going back to the first tab removes view instead of writing view=bookings, and day=2 survives
  // both switches.
  expect(address()).toBe("?day=2");
});
