import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { Button } from "./Button";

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
  await user.pointer({ keys: "[MouseLeft>]", target: screen.getByText("Save") });
  expect(document.activeElement).toBe(field);
  await user.pointer("[/MouseLeft]");
  expect(onSave.mock.calls).toEqual([["typed"]]);
});

test("a toolbar that keeps the focus in its field still does", async () => {
  render(<Form onSave={() => {}} />);
  await userEvent.click(screen.getByRole("textbox"));
  await userEvent.click(screen.getByText("Bold"));
  expect(document.activeElement).toBe(screen.getByRole("textbox"));
});
