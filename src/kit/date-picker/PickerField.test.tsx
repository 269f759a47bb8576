/*
 * Checks that a popup still waiting for its code is given up when the focus leaves the field, and
 * that a later click opens it.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { lazy, type ComponentType } from "react";
import { expect, test } from "vitest";
import { showPiece } from "@/test/piece";
import { PickerField } from "./PickerField";

test("a popup that a bad line held back doesn't open once its field was left", async () => {
  let arrive = (_: { default: ComponentType }) => {};
  // The promise is made when the popup first renders; from then on `arrive` resolves it.
  const Calendar = lazy(() => new Promise<{ default: ComponentType }>((done) => (arrive = done)));
  await showPiece(
    <>
      <PickerField text="" icon={null} popupLabel="Calendar" ariaLabel="Day" onClear={() => {}}>
        {() => <Calendar />}
      </PickerField>
      <input aria-label="Place" />
    </>,
  );
  const day = screen.getByRole("combobox", { name: "Day" });
  act(() => day.focus());
  fireEvent.click(day);
  act(() => screen.getByRole("textbox", { name: "Place" }).focus());
  // The code arrives after the blur, so nothing may appear.
  await act(async () => arrive({ default: () => "January" }));
  expect(screen.queryByText("January")).toBeNull();
  fireEvent.click(day);
  await screen.findByText("January");
});
