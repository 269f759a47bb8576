/*
 * Renders dialogs, panels, toasts, tabs and menus, and checks what someone with a keyboard, a
 * pointer or a screen reader meets: where the focus is, what is inert, what has a name and which
 * callbacks run. Modals are portalled into the body, so assertions search `screen` or the
 * document, not a render's container. Tests of delays switch to fake timers before they render and
 * move the clock by hand; the others use real time, and `waitFor` where the focus moves later.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState, type MouseEvent, type ReactNode } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { Button } from "../actions/Button";
import { ActionModal } from "./ActionModal";
import { BaseModal } from "./BaseModal";
import { ConfirmDialog } from "./ConfirmDialog";
import { ConfirmModal } from "./ConfirmModal";
import { Input } from "../inputs/Input";
import { LoadState } from "../status/LoadState";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { PopoverPanel } from "../popups/PopoverPanel";
import { Select } from "../select/Select";
import { TabsGroup } from "../tabs/TabsGroup";
import { showToast } from "../popups/toast";
import { ToastRegion } from "../popups/ToastRegion";
import { useConfirm } from "./useConfirm";
import { useUnpublishedEventGuard } from "./useUnpublishedEventGuard";

// Has to finish before the tests run, since several find buttons by their translated words.
await loadTexts(["events"]);
// Fake timers left on would stall later tests that wait in real time.
afterEach(() => void vi.useRealTimers());
/**
 * Inside `act`, so what the timers change is rendered before the next assertion. It needs fake
 * timers to be on.
 */
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

test("a question that is replaced or left behind is answered no", async () => {
  const { result, unmount } = renderHook(useConfirm);
  const answers: Promise<boolean>[] = [];
  // Asks the second question while the first is still open. Both promises are kept, so the
  // replaced one can be awaited too.
  for (const title of ["First", "Second"]) act(() => void answers.push(result.current.confirm({ title })));
  expect(await answers[0]).toBe(false);
  unmount();
  expect(await answers[1]).toBe(false);
});

test("confirming buttons are marked for the assistant's guard, and ways out are not", () => {
  render(<ConfirmDialog isOpen title="Refund order?" confirmLabel="Refund" onResolve={() => {}} />);
  render(<ActionModal isOpen />);
  // Both dialogs are on the page by now, so one search finds the buttons of both in document
  // order. A marked "Cancel" would make the list longer.
  const marked = [...document.querySelectorAll("[data-confirms]")];
  expect(marked.map((button) => button.textContent)).toEqual(["Refund", "Delete"]);
});

test("a dialog that opens together with the one around it lies on top, and closes first", async () => {
  const closed: string[] = [];
  render(
    <BaseModal isOpen title="Order" onClose={() => closed.push("Order")}>
      <BaseModal isOpen title="Refund" onClose={() => closed.push("Refund")} />
    </BaseModal>,
  );
  // Just one of the two may lack `inert`: `silenceOthers` sets it on every modal but the top one.
  const usable = document.querySelector<HTMLElement>("[aria-modal]:not([inert])")!;
  expect(usable.textContent).toBe("Refund");
  // `enterModal` gives the first modal depth 0 and the one over it 0 + 1. Had the inner one
  // entered first, the numbers would be the other way round.
  expect(usable.style.getPropertyValue("--modal-depth")).toBe("1");
  expect(usable.contains(document.activeElement)).toBe(true);
  // Neither dialog closes by itself here, so a key that reached both would leave two entries.
  await userEvent.keyboard("{Escape}");
  expect(closed).toEqual(["Refund"]);
});

test("an open dialog leaves the menu of a password manager usable, and nothing else", () => {
  // Put straight into the body, because `silenceOthers` walks its children only. The hyphen in the
  // second name is what `staysUsable` goes by.
  const [page, menu] = ["main", "password-menu"].map((name) => document.body.appendChild(document.createElement(name)));
  const { unmount } = render(<BaseModal isOpen title="Sign in" onClose={() => {}} />);
  expect([page, menu].map((element) => element!.hasAttribute("inert"))).toEqual([true, false]);
  unmount();
  // Testing Library clears away only what it rendered itself.
  [page, menu].forEach((element) => element!.remove());
});

test("a dialog stays while it carries out what it was opened for", async () => {
  const close = vi.fn();
  // Only the busy flag differs between renders, so the same dialog goes from working to idle.
  const dialog = (isBusy: boolean) => (
    <BaseModal
      isOpen
      title="Send shifts"
      onClose={close}
      actions={
        <>
          <Button onClick={close}>Cancel</Button>
          <Button data-confirms isLoading={isBusy}>
            Send
          </Button>
        </>
      }
    />
  );
  const { rerender } = render(dialog(true));
  // Escape, "Cancel" and "Close" in turn. The mock never changes `isOpen`, so the dialog is still
  // there for the next way: no calls while busy, then one for each of the three.
  const tryAllWays = async () => {
    await userEvent.keyboard("{Escape}");
    for (const way of ["Cancel", "Close"]) await userEvent.click(screen.getByRole("button", { name: way }));
  };
  await tryAllWays();
  expect(close).not.toHaveBeenCalled();
  rerender(dialog(false));
  await tryAllWays();
  expect(close).toHaveBeenCalledTimes(3);
});

test("a dialog that is still loading takes the focus itself, so that it is read out", () => {
  render(<ConfirmModal isOpen disabled title="Resend?" onClose={() => {}} onConfirm={() => {}} />);
  // ModalLayer looks for a `data-autofocus` element that isn't disabled, and falls back to the
  // layer itself. The layer has the dialog role and the name.
  expect(document.activeElement).toBe(screen.getByRole("dialog", { name: "Resend?" }));
});

test("a question is read out whole, not only its title", () => {
  render(<ConfirmDialog isOpen title="Are you sure?" message="24 people lose their place." onResolve={() => {}} />);
  // The title has to arrive as the accessible name and the message as the description; `getByRole`
  // throws if either is missing.
  const question = { name: "Are you sure?", description: "24 people lose their place." };
  expect(screen.getByRole("dialog", question)).toBeTruthy();
});

test("a dialog's next step has the focus, unless that is still in use", async () => {
  const step = (title: string, content: ReactNode) => (
    <BaseModal isOpen title={title} onClose={() => {}}>
      {content}
    </BaseModal>
  );
  // The key lets React carry the same input into the next step, where a button comes before it. A
  // new input would have lost the focus.
  const amount = <Input key="amount" aria-label="Amount" />;
  const { rerender } = render(step("Pay someone", amount));
  await userEvent.click(screen.getByRole("textbox"));
  rerender(step("Pay Ines", [<Button key="add">Add a recipient</Button>, amount]));
  expect(document.activeElement).toBe(screen.getByRole("textbox"));
  // Now the focused input goes with its step, so the dialog has to take the focus back.
  rerender(step("Check this payment", "£25"));
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole("dialog", { name: "Check this payment" })));
});

test("a dialog whose opener has gone leaves the focus in the one around it", () => {
  const order = (hasRefund: boolean, isRefunding: boolean) => (
    <BaseModal isOpen title="Order" onClose={() => {}}>
      {hasRefund && <Button>Refund</Button>}
      <BaseModal isOpen={isRefunding} title="How much?" onClose={() => {}} />
    </BaseModal>
  );
  const { rerender } = render(order(true, false));
  screen.getByRole("button", { name: "Refund" }).focus();
  // Opens the inner dialog while "Refund" has the focus, which makes that button its opener. The
  // next render removes the button under the open dialog, and the last closes it: the opener is no
  // longer connected, so the focus goes to `topModal()`, the order.
  rerender(order(true, true));
  rerender(order(false, true));
  rerender(order(false, false));
  expect(document.activeElement).toBe(screen.getByRole("dialog", { name: "Order" }));
});

// `placesAround` lists the next sibling before the previous one. Without Bea the focus therefore
// goes to Cleo; Cleo has nobody after her, so it goes back to Bea.
test.each([
  { goes: "before its dialog closes", hasOwnDialog: false, removed: "Bea", next: "Menu of Cleo" },
  { goes: "with its dialog", hasOwnDialog: true, removed: "Bea", next: "Menu of Cleo" },
  { goes: "as the last of its list", hasOwnDialog: true, removed: "Cleo", next: "Menu of Bea" },
])("whoever removes a row that goes $goes by keyboard goes on beside it", async ({ hasOwnDialog, removed, next }) => {
  const question = <BaseModal isOpen title="Remove?" onClose={() => {}} />;
  const team = (names: string[], asked?: string) => (
    <main>
      <input aria-label="Search" />
      <ul>
        {names.map((name) => (
          <li key={name}>
            <Button>Menu of {name}</Button>
            {hasOwnDialog && asked === name && question}
          </li>
        ))}
      </ul>
      {!hasOwnDialog && asked && question}
    </main>
  );
  const names = ["Ada", "Bea", "Cleo"];
  const left = names.filter((name) => name !== removed);
  const { rerender } = render(team(names));
  // The focused button is what the dialog remembers as its opener, and the search for a neighbour
  // starts from it.
  screen.getByText(`Menu of ${removed}`).closest("button")!.focus();
  rerender(team(names, removed));
  // Here the row goes first and the dialog closes one render later. In the other cases both go in
  // the same render.
  if (!hasOwnDialog) rerender(team(left, removed));
  rerender(team(left));
  // `keepPlace` runs in a microtask after the dialog has let go, so the focus may not have moved
  // yet.
  await waitFor(() => expect(document.activeElement?.textContent).toBe(next));
});

test("a press beside a question answers no, but not the second one of a double click that opened it", () => {
  const answer = vi.fn();
  render(<ConfirmDialog isOpen title="Send now?" confirmLabel="Send" onResolve={answer} />);
  // Fired on the layer itself, as a press on the overlay is. `detail` is the browser's click
  // count: 2 for the second press of a double click.
  const pressBeside = (detail: number) => {
    fireEvent.mouseDown(screen.getByRole("dialog"), { detail });
    fireEvent.click(screen.getByRole("dialog"), { detail });
  };
  // ModalLayer accepts a press only with `detail < 2`, so this one is ignored and the next one,
  // with 1, closes.
  pressBeside(2);
  expect(answer).not.toHaveBeenCalled();
  pressBeside(1);
  expect(answer).toHaveBeenCalledWith(false);
});

test("a dialog at work can't be dismissed", async () => {
  const onResolve = vi.fn();
  const { rerender } = render(<ConfirmDialog isOpen isLoading title="Refund?" onResolve={onResolve} />);
  await userEvent.keyboard("{Escape}");
  await userEvent.click(screen.getByRole("button", { name: "Close" }));
  expect(onResolve).not.toHaveBeenCalled();
  // The same dialog, idle again. The single `[false]` below shows that Escape works now, and that
  // the earlier tries weren't just put off.
  rerender(<ConfirmDialog isOpen title="Refund?" onResolve={onResolve} />);
  await userEvent.keyboard("{Escape}");
  expect(onResolve.mock.calls).toEqual([[false]]);
});

test.each([
  ["Cancel", 0],
  ["OK", 1],
])("answering %s about an unpublished event runs the action %i times", async (answer, times) => {
  const action = vi.fn();
  function Screen() {
    // `run` has to hold the action back until the question is answered: "Cancel" drops it, "OK"
    // runs it once.
    const { run, dialog } = useUnpublishedEventGuard(true);
    return (
      <>
        <Button onClick={() => run(action)}>Send</Button>
        {dialog}
      </>
    );
  }
  render(<Screen />);
  await userEvent.click(screen.getByText("Send"));
  await userEvent.click(screen.getByRole("button", { name: answer }));
  expect(action).toHaveBeenCalledTimes(times);
});

test("a toast goes after its time unless the pointer holds it, and at once with its action", () => {
  vi.useFakeTimers();
  const onClick = vi.fn();
  render(<ToastRegion />);
  act(() => {
    showToast("Saved");
    showToast("Removed", "success", { action: { label: "Undo", onClick } });
  });
  // Holds only this toast. After 5000 ms "Saved" has gone, while "Undo" can still be found and
  // pressed.
  fireEvent.mouseEnter(screen.getByText("Removed"));
  wait(5000);
  expect(screen.queryByText("Saved")).toBeNull();
  fireEvent.click(screen.getByText("Undo"));
  expect(onClick).toHaveBeenCalledOnce();
  expect(screen.queryByText("Removed")).toBeNull();
});

test("a notice that comes again is read out and shown for its full time again, and once", () => {
  vi.useFakeTimers();
  render(<ToastRegion />);
  const fail = () => act(() => void showToast("Not saved", "error"));
  fail();
  // Keeps the element, not just its words: a notice reused in place would look the same but not be
  // announced again.
  const words = screen.getByText("Not saved");
  wait(4000);
  fail();
  // Screen readers read what is added to the region.
  expect(words.isConnected).toBe(false);
  // 8000 ms after the first notice but only 4000 after the second, so it still shows. Another 1000
  // completes its 5000.
  wait(4000);
  expect(screen.getAllByText("Not saved")).toHaveLength(1);
  wait(1000);
  expect(screen.queryByText("Not saved")).toBeNull();
});

test("an interactive overlay lets the pointer travel into it", () => {
  vi.useFakeTimers();
  render(
    <OverlayTrigger interactive delayShow={400} tooltip="Details">
      <button>Info</button>
    </OverlayTrigger>,
  );
  fireEvent.mouseOver(screen.getByText("Info"));
  // One millisecond short of `delayShow`, so nothing may show yet; the next `wait(1)` reaches 400.
  wait(399);
  expect(screen.queryByText("Details")).toBeNull();
  wait(1);
  fireEvent.mouseOut(screen.getByText("Info"));
  // The pointer is between the button and the overlay, which must still be there to be entered.
  wait(100);
  fireEvent.mouseEnter(screen.getByText("Details"));
  // Far longer than the gap above: while the pointer rests inside, the overlay doesn't time out.
  wait(1000);
  fireEvent.mouseLeave(screen.getByText("Details"));
  wait(120);
  expect(screen.queryByText("Details")).toBeNull();
});

test("the arrow keys pass over a disabled tab, and Enter chooses", async () => {
  const onChange = vi.fn();
  const tabs = ["a", "b", "c"].map((value) => ({ value, label: value, disabled: value === "b" }));
  render(<TabsGroup name="view" tabs={tabs} selectedValue="a" onChange={onChange} />);
  // Tab reaches "a", the arrow skips "b" and lands on "c". The single call shows that moving alone
  // chooses nothing; Enter does.
  await userEvent.keyboard("{Tab}{ArrowRight}{Enter}");
  expect(onChange.mock.calls).toEqual([["c", "view"]]);
});

test("a panel stays for a choice in a menu that was opened from it, and goes for a press elsewhere", async () => {
  const [onClose, onChange] = [vi.fn(), vi.fn()];
  const anchor = render(<Button>Filters</Button>).getByRole("button");
  const options = [{ value: "paid", label: "Paid" }];
  render(
    <PopoverPanel open anchor={anchor} onClose={onClose}>
      <Select options={options} onChange={onChange} />
    </PopoverPanel>,
  );
  // Turns off user-event's own check of the `pointer-events` style, which can refuse a click.
  const user = userEvent.setup({ pointerEventsCheck: 0 });
  await user.click(screen.getByRole("combobox"));
  await user.click(screen.getByRole("option"));
  expect(onChange).toHaveBeenCalledWith(options[0]);
  expect(onClose).not.toHaveBeenCalled();
  // Outside both the panel and its menu. Exactly one call also shows that choosing the option
  // didn't close the panel late.
  await user.click(document.body);
  expect(onClose).toHaveBeenCalledOnce();
});

test("a choice that closes its panel leaves the focus on what opened it", async () => {
  function Filters() {
    const [anchor, setAnchor] = useState<HTMLElement | null>(null);
    return (
      <>
        <Button onClick={({ currentTarget }: MouseEvent<HTMLElement>) => setAnchor(currentTarget)}>Filters</Button>
        <PopoverPanel open={!!anchor} anchor={anchor} onClose={() => setAnchor(null)}>
          <Button onClick={() => setAnchor(null)}>Paid</Button>
        </PopoverPanel>
      </>
    );
  }
  render(<Filters />);
  const user = userEvent.setup({ pointerEventsCheck: 0 });
  await user.click(screen.getByRole("button", { name: "Filters" }));
  // This button disappears while it has the focus, which would otherwise fall to the body.
  await user.click(screen.getByRole("button", { name: "Paid" }));
  expect(document.activeElement?.textContent).toBe("Filters");
});

// The message is shown for the 409 only. The 500 carries internal words and the TypeError has no
// status, so both get the general sentence.
test.each([
  [{ status: 409, message: "This event is locked." }, "This event is locked."],
  [{ status: 500, message: "Deadlock in table orders" }, "Something went wrong. Please try again."],
  [new TypeError("Failed to fetch"), "Something went wrong. Please try again."],
])("a failed load speaks only in words written for users: %o", (error, told) => {
  // Failed, not being fetched again, and without earlier data that could be shown instead.
  const query = { data: undefined, isError: true, error, isFetching: false, refetch() {} };
  render(<LoadState of={query}>{() => null}</LoadState>);
  expect(screen.getByRole("alert").textContent).toContain(told);
});
