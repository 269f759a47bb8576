/*
 * Tests two behaviours of `Button`: when a press takes the focus out of a field, and how it tells
 * a screen reader whose button it is. The focus tests share `Form`; the last test places buttons
 * in a row, a card, a table and a dialog, and follows their `aria-describedby`.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { BaseModal } from "../dialogs/BaseModal";
import { RecordRow } from "../display/RecordList";
import { SurfaceCard } from "../layout/SurfaceCard";
import { DataTable } from "../table/DataTable";
import { Button } from "./Button";

/**
 * `applied` changes only on blur, so `onSave` gets the typed text only if the field is left before
 * the click. The wrapper around Bold prevents the default of the press, the sign for `Button` to
 * leave the focus alone.
 */
function Form({ onSave }: { onSave: (applied: string) => void }) {
  const [applied, setApplied] = useState("");
  return (
    <>
      <input onBlur={(event) => setApplied(event.target.value)} />
      <Button onClick={() => onSave(applied)}>Save</Button>
      <div role="presentation" onMouseDown={(event) => event.preventDefault()}>
        <Button>Bold</Button>
      </div>
    </>
  );
}

test("a field is left when the button is released, and the click finds what that applied", async () => {
  const user = userEvent.setup();
  const onSave = vi.fn();
  render(<Form onSave={onSave} />);
  const field = screen.getByRole("textbox");
  await user.type(field, "typed");
  // Presses without letting go, to check that the focus hasn't moved yet.
  await user.pointer({ keys: "[MouseLeft>]", target: screen.getByText("Save") });
  expect(document.activeElement).toBe(field);
  await user.pointer("[/MouseLeft]");
  // An empty string here would mean that the click came before the blur was applied.
  expect(onSave.mock.calls).toEqual([["typed"]]);
});

test("a toolbar that keeps the focus in its field still does", async () => {
  render(<Form onSave={() => {}} />);
  await userEvent.click(screen.getByRole("textbox"));
  await userEvent.click(screen.getByText("Bold"));
  expect(document.activeElement).toBe(screen.getByRole("textbox"));
});

test("a screen reader says whose button it is, in a list, a card and a table, and not in a dialog opened from there", async () => {
  const approve = (
    <>
      <Button>Approve</Button>
      <Button aria-label="Open Ada">Open</Button>
    </>
  );
  const columns = [{ key: "name", title: "Name", render: () => "Cleo" }];
  const actions = () => [{ type: "button", content: "Approve", onClick: () => {} }] as const;
  const { unmount } = await showPiece(
    <>
      <RecordRow title="Ada">{approve}</RecordRow>
      <SurfaceCard as="li" aria-label="Bea">
        {approve}
      </SurfaceCard>
      <DataTable columns={columns} data={[{}]} getRowId={() => "1"} onRowClick={() => {}} getRowActions={actions} />
    </>,
  );
  // Prefers the label of the describing element to its text. Without a description the lookup of
  // "" finds no element, and the result is undefined.
  const whose = (element: Element) => {
    const named = document.getElementById(element.getAttribute("aria-describedby") ?? "");
    return named?.getAttribute("aria-label") ?? named?.textContent;
  };
  expect(screen.getAllByRole("button", { name: "Approve" }).map(whose)).toEqual(["Ada", "Bea", "Cleo"]);
  // Their own `aria-label` already names the owner, so `Button` adds no description. There are two
  // because both the row and the card hold `approve`.
  expect(screen.getAllByRole("button", { name: "Open Ada" }).map(whose)).toEqual([undefined, undefined]);
  // The last row is the data row, which has to carry the name as well.
  expect(whose(screen.getAllByRole("row").at(-1)!)).toBe("Cleo");
  unmount();
  await showPiece(
    <SurfaceCard as="article" aria-label="Ada">
      <BaseModal isOpen title="Sure?" onClose={() => {}} actions={<Button>Yes</Button>} />
    </SurfaceCard>,
  );
  // The dialog is a child of the card in React, so the card's context would reach this button
  // unless it were cut off in between.
  expect(whose(screen.getByRole("button", { name: "Yes" }))).toBeUndefined();
});
