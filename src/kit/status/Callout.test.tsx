/*
 * Checks which notes in a form are read out, with a mock standing in for the browser's ariaNotify.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { Button } from "../actions/Button";
import { Input } from "../inputs/Input";
import { Callout } from "./Callout";

// The document outlives a single test, so the mock must be taken off it again.
afterEach(() => void delete document.ariaNotify);

test("a note that comes up while somebody types is read out, not one that was there or that sending brings", async () => {
  const read = (document.ariaNotify = vi.fn());
  function Form() {
    const [email, setEmail] = useState("");
    const [isSending, setSending] = useState(false);
    return (
      <form onSubmit={(event) => [event.preventDefault(), setSending(true)]}>
        <Callout>Guests hear from us at once.</Callout>
        <Input aria-label="Email" value={email} onChange={({ target }) => setEmail(target.value)} />
        {email && <Callout iconName="warning">They have a ticket already.</Callout>}
        {isSending && <Callout>They have two tickets already.</Callout>}
        <Button type="submit" isLoading={isSending} />
      </form>
    );
  }
  render(<Form />);
  // The first letter brings up the warning, and further letters keep the same note mounted, hence
  // a single call. Enter submits, and the last note comes up together with the button's loading
  // state.
  await userEvent.type(screen.getByRole("textbox"), "nina{Enter}");
  expect(read.mock.calls).toEqual([["They have a ticket already."]]);
});
