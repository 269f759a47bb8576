/*
 * Checks small parts of the kit through what a user would notice: roles, names, texts, focus and
 * calls to handlers. Components are drawn with the loaded texts by `show`; `press` clicks a button
 * by its name, and `pass` moves a faked clock. What the test page cannot do by itself, such as
 * layout, canvas drawing or a refused clipboard, is put in place with spies, which are taken away
 * again after each test.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState, type ReactNode } from "react";
import { afterEach, describe, expect, it, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { AddressAutocompleteInput } from "../inputs/AddressAutocompleteInput";
import { initialsOf } from "./avatar";
import { Clipboard } from "../actions/Clipboard";
import { CollapsibleCard } from "../layout/CollapsibleCard";
import { CountStepper } from "../inputs/CountStepper";
import { DisclosurePanel } from "../layout/DisclosurePanel";
import { DownloadQR } from "../actions/DownloadQR";
import { Drawer } from "../dialogs/Drawer";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { Icon } from "../icons/Icon";
import { ImageLightbox } from "../dialogs/ImageLightbox";
import { PortalTooltip } from "../popups/PortalTooltip";
import { ProgressBar } from "../status/ProgressBar";
import { reveal } from "../browser/reveal";
import { RotatingLoadingMessage } from "../status/RotatingLoadingMessage";
import { StatusBadge, statusVariant } from "../badges/StatusBadge";
import { StatusPill } from "../badges/StatusPill";
import { shownToasts } from "../popups/toast";
import { ToggleCard } from "../inputs/ToggleCard";
import { TruncatedText } from "../classic/TruncatedText";
import { WizardStepper } from "../tabs/WizardStepper";

/**
 * Loaded before the tests are declared, so that they can match real words. The badge test at the
 * end reads its labels from `orders`.
 */
const wrapper = withTexts(await loadTexts(["orders"]));
const show = (element: ReactNode) => render(element, { wrapper });
const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));
/**
 * Needs `vi.useFakeTimers()` first. The async form lets promises settle between timers, and `act`
 * applies the state they set.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

// A faked clock or a spy on a prototype would otherwise carry over into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe("folding", () => {
  it("keeps what was typed into a shut card, and opens it for a refused field", async () => {
    show(
      <CollapsibleCard title="Venue">
        <input aria-label="Name" />
      </CollapsibleCard>,
    );
    const field = screen.getByRole("textbox");
    await userEvent.type(field, "Lantern Hall");
    await press("Venue");
    // `queryByRole` passes over hidden elements, so null means out of sight. The same `field` node
    // is then handed to `reveal`, in `act` because no user event wraps that call.
    expect(screen.queryByRole("textbox")).toBeNull();
    act(() => reveal(field));
    expect(screen.getByRole("textbox")).toHaveProperty("value", "Lantern Hall");
  });

  it("opens a panel when forced, and leaves it open afterwards", () => {
    const { container, rerender } = show(<DisclosurePanel title="More" />);
    expect(container.querySelector("details")?.open).toBe(false);
    rerender(<DisclosurePanel title="More" forceOpen />);
    // Taking `forceOpen` away again must not shut the panel.
    rerender(<DisclosurePanel title="More" />);
    expect(container.querySelector("details")?.open).toBe(true);
  });

  // `checked` stays false, as the mock changes nothing, so both presses ask for true. A press that
  // was counted twice would give a third entry.
  it.each([
    { disabled: false, calls: [[true], [true]] },
    { disabled: true, calls: [] },
  ])("switches a card once for each press on its title or switch, unless disabled", async ({ disabled, calls }) => {
    const onChange = vi.fn();
    show(<ToggleCard title="Waiting list" checked={false} disabled={disabled} onChange={onChange} />);
    await userEvent.click(screen.getByText("Waiting list"));
    await userEvent.click(screen.getByRole("switch", { name: "Waiting list" }));
    expect(onChange.mock.calls).toEqual(calls);
  });
});

// With a smallest visible value of 5, 1 is raised to 5%, but 0 stays empty. Negative numbers and
// NaN count as 0, and 150 stops at 100.
it.each([
  [0, "0%"],
  [-10, "0%"],
  [NaN, "0%"],
  [1, "5%"],
  [150, "100%"],
])("fills a progress bar at %d to %s", (value, width) => {
  show(<ProgressBar value={value} minVisibleValue={5} />);
  expect(screen.getByRole("progressbar").nextElementSibling).toHaveProperty("style.width", width);
});

describe("steps and counts", () => {
  it("offers only the steps that are done", async () => {
    const onStepSelect = vi.fn();
    const steps = ["Goal", "Budget", "Review"].map((label) => ({ id: label, label }));
    show(<WizardStepper ariaLabel="Steps" steps={steps} activeIndex={1} onStepSelect={onStepSelect} />);
    // `getByRole` throws unless there is exactly one match, so this also proves that neither the
    // current step nor the one after it is a button.
    await userEvent.click(screen.getByRole("button"));
    expect(onStepSelect).toHaveBeenCalledWith(0);
    expect(screen.getByRole("listitem", { current: "step" }).textContent).toContain("Budget");
  });

  it("brings a count that is out of range back into it", async () => {
    const onChange = vi.fn();
    show(<CountStepper label="Guests" value={0} min={3} max={5} onChange={onChange} />);
    await press("Decrease");
    await press("Increase");
    // The value stays 0 for both presses, as the mock stores nothing. Together they may give one
    // call, with the lower bound 3, and never -1 or 1.
    expect(onChange.mock.calls).toEqual([[3]]);
  });

  // The last option leads back to the first, and so does a value that is not among the options.
  it.each([
    ["open", "done"],
    ["done", "open"],
    ["unknown", "open"],
  ])("moves a status from %s to %s", async (value, next) => {
    const onChange = vi.fn();
    const options = ["open", "done"].map((label) => ({ value: label, label }));
    show(<StatusPill value={value} options={options} onChange={onChange} />);
    await press(/./);
    expect(onChange).toHaveBeenCalledWith(next);
  });
});

describe("saving a QR code", () => {
  // Gives the canvas a bare context with just these three methods, and notes the file name of each
  // clicked link in place of a real download. The returned array fills up as links are clicked.
  function watchDownloads() {
    const context = { createImageData: () => ({ data: [] }), clearRect() {}, putImageData() {} };
    vi.spyOn(HTMLCanvasElement.prototype, "getContext").mockImplementation(vi.fn().mockReturnValue(context));
    const names: string[] = [];
    // A `function`, not an arrow, as `this` has to be the clicked link.
    vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
      names.push(this.download);
    });
    return names;
  }

  it("reports an empty value, and is ready again afterwards", async () => {
    const names = watchDownloads();
    const onDownloadError = vi.fn();
    show(
      <DownloadQR value="" onDownloadError={onDownloadError}>
        Save
      </DownloadQR>,
    );
    // The second round works only if the first failure left the button usable.
    for (const times of [1, 2]) {
      await press("Save");
      await waitFor(() => expect(onDownloadError).toHaveBeenCalledTimes(times), { timeout: 4000 });
    }
    expect(names).toEqual([]);
  });

  it("gives one file for two quick presses, and leaves nothing in the page", async () => {
    const names = watchDownloads();
    const onDownloadSuccess = vi.fn();
    show(
      <DownloadQR value="https://tickets.example" fileName={() => "event.png"} onDownloadSuccess={onDownloadSuccess}>
        Save
      </DownloadQR>,
    );
    // `fireEvent` sends both keys without a wait between them, so the second arrives before the
    // first download has been awaited.
    for (const key of ["Enter", " "]) fireEvent.keyDown(screen.getByRole("button"), { key });
    await waitFor(() => expect(onDownloadSuccess).toHaveBeenCalled(), { timeout: 4000 });
    expect(names).toEqual(["event.png"]);
    // Looks for a canvas or link left behind by the download.
    expect(document.querySelector("canvas, a")).toBeNull();
  });
});

it("says so when copying is refused, and never claims to have copied", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(navigator.clipboard, "writeText").mockRejectedValue(new DOMException("No", "NotAllowedError"));
  const onCopy = vi.fn();
  show(<Clipboard text="EARLY10" onCopy={onCopy} />);
  await press("Copy");
  expect(shownToasts().at(-1)?.message).toMatch(/doesn't allow copying/);
  expect(onCopy).not.toHaveBeenCalled();
  // A status is read out by screen readers, so it has to stay empty too, not just `onCopy`
  // uncalled.
  expect(screen.getByRole("status").textContent).toBe("");
});

it("shows a line's whole text only while it is cut", async () => {
  show(<TruncatedText text="Lantern Nights" />);
  const line = screen.getByText("Lantern Nights");
  await userEvent.hover(line);
  // `hidden: true` also finds a tooltip that is in the page but out of sight, so null means there
  // is none at all.
  expect(screen.queryByRole("tooltip", { hidden: true })).toBeNull();
  await userEvent.unhover(line);
  // The test page has no layout and its widths read as 0, so the line counts as whole until this
  // makes it look cut.
  vi.spyOn(line, "scrollWidth", "get").mockReturnValue(200);
  await userEvent.hover(line);
  expect((await screen.findByRole("tooltip")).textContent).toBe("Lantern Nights");
});

it("lets the pointer cross onto a hover card, which goes when the page scrolls", async () => {
  vi.useFakeTimers();
  show(<PortalTooltip content="Before fees">Price</PortalTooltip>);
  fireEvent.mouseEnter(screen.getByText("Price"));
  fireEvent.mouseLeave(screen.getByText("Price"));
  // The card must still be there 100 ms after the pointer left. Entering it then has to call off
  // the closing, which the following 1000 ms would otherwise bring about.
  await pass(100);
  fireEvent.mouseEnter(screen.getByText("Before fees"));
  await pass(1000);
  expect(screen.queryByText("Before fees")).not.toBeNull();
  // No time passes before the check, so the card has to go at once.
  fireEvent.scroll(document);
  expect(screen.queryByText("Before fees")).toBeNull();
});

it("closes a drawer on Escape and gives the focus back", async () => {
  // The drawer's `open` comes from outside, so something has to hold it and answer `onClose`.
  function Screen() {
    const [open, setOpen] = useState(false);
    return (
      <>
        <button onClick={() => setOpen(true)}>Edit</button>
        <Drawer open={open} title="Venue" onClose={() => setOpen(false)} />
      </>
    );
  }
  show(<Screen />);
  await press("Edit");
  expect(screen.getByRole("dialog", { name: "Venue" }).contains(document.activeElement)).toBe(true);
  await userEvent.keyboard("{Escape}");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(document.activeElement?.textContent).toBe("Edit");
});

it("searches for a place once typing rests, and not again for the picked one", async () => {
  vi.useFakeTimers();
  const [onSearch, onClear] = [vi.fn(), vi.fn()];
  const results = [{ name: "Lantern Hall" }, { name: "Lantern Yard" }];
  function Field() {
    const [value, onChange] = useState("");
    return (
      <AddressAutocompleteInput
        {...{ value, onChange, onSearch, onClear, results }}
        onPick={({ name }) => onChange(name)}
      />
    );
  }
  show(<Field />);
  const input = screen.getByRole("combobox");
  // The changes come at 0, 299 and 598 ms, too close together for "la" or "lan" to be searched.
  // One more millisecond makes 300 since the last, and "lant" is searched without its spaces.
  for (const value of ["la", "lan", " lant "]) {
    fireEvent.change(input, { target: { value } });
    await pass(299);
  }
  await pass(1);
  // With nothing chosen yet, ArrowUp goes to the last result, "Lantern Yard", and Enter picks it.
  // That changes the value too, yet the next 1000 ms must bring no second search.
  for (const key of ["ArrowUp", "Enter"]) fireEvent.keyDown(input, { key });
  await pass(1000);
  expect(onClear).toHaveBeenCalledOnce();
  expect(onSearch.mock.calls).toEqual([["lant"]]);
  expect(input).toHaveProperty("value", "Lantern Yard");
});

it("tries an image's sources in turn, and starts again for new ones", () => {
  // Each call makes a new array, so the rerender with the same two sources shows that their
  // contents are compared: going by identity would start again at "/a".
  const lightbox = (...sources: string[]) => <ImageLightbox sources={sources} alt="Poster" openLabel="Enlarge" />;
  const { rerender } = show(lightbox("/a", "/b"));
  fireEvent.error(screen.getByAltText("Poster"));
  rerender(lightbox("/a", "/b"));
  expect(screen.getByAltText("Poster").getAttribute("src")).toBe("/b");
  fireEvent.error(screen.getByAltText("Poster"));
  // Once both sources have failed, the button to enlarge goes as well.
  expect(screen.queryByRole("button")).toBeNull();
  rerender(lightbox("/c"));
  expect(screen.getByAltText("Poster").getAttribute("src")).toBe("/c");
});

it("shows a failed section's fallback even when its reporter fails, and tries again when asked", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Serves twice: as the section that throws, and as the reporter that throws while told of it.
  const fail = () => {
    throw new Error("");
  };
  const Sales = vi.fn<() => string>(fail);
  show(
    <ErrorBoundary label="Sales" onError={fail}>
      <Sales />
    </ErrorBoundary>,
  );
  // The heading and the text run together because `textContent` puts no space between elements.
  expect(screen.getByRole("alert").textContent).toMatch(/Couldn't load "Sales"This part of the page/);
  Sales.mockReturnValue("1,200 sold");
  await press("Try again");
  expect(screen.queryByText("1,200 sold")).not.toBeNull();
});

it.each([
  { messageId: undefined, changes: true },
  { messageId: "tickets", changes: false },
])("changes the loading message unless it is fixed", async ({ messageId, changes }) => {
  vi.useFakeTimers();
  const { container } = show(<RotatingLoadingMessage messageId={messageId} />);
  const first = container.textContent;
  await pass(7400);
  expect(container.textContent !== first).toBe(changes);
  expect(container.textContent).not.toContain("preloader");
});

it("hides icons from screen readers unless they have a title", () => {
  show(
    <>
      <Icon name="plus" />
      <Icon name="export" title="Export" size={40} />
    </>,
  );
  // Finding one image among two icons shows that the untitled one is hidden.
  expect(screen.getAllByRole("img")).toEqual([screen.getByRole("img", { name: "Export" })]);
  expect(screen.getByRole("img").getAttribute("width")).toBe("40");
});

it.each([
  ["Mara de Vries", "MV"],
  ["june.park@example.com", "JP"],
  ["@ölu", "Ö"],
  [" ", "?"],
])("shortens %s to %s", (name, initials) => {
  expect(initialsOf(name)).toBe(initials);
});

// "constructor" stands for names that plain objects inherit: a careless lookup would find a
// function there in place of a colour. Just "open" is in the screen's own map.
it.each([
  ["IN_PAYMENT", "orin"],
  ["onHold", "pending"],
  ["awaiting_funds", "pending"],
  ["cancelled", "silver"],
  ["constructor", "silver"],
  ["open", "success"],
])("the state %s has its colour in any spelling, unless the screen names another", (status, variant) => {
  expect(statusVariant(status, { open: "success" })).toBe(variant);
});

it("a state without a text of its own shows the catalogue's word for others, or itself", () => {
  const { container } = show(
    <>
      <StatusBadge status="CHECKED IN" texts="orders:table.statusLabels" />
      <StatusBadge status="on-trial" texts="orders:table.statusLabels" />
      <StatusBadge status="on-trial" />
    </>,
  );
  // The three badges read on without spaces: "Checked in" is found despite its capitals, "Unknown"
  // stands in for a state missing from the given texts, and "On trial" is the state's own name, as
  // no texts were given.
  expect(container.textContent).toBe("Checked inUnknownOn trial");
});
