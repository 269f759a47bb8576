import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { Input } from "../inputs/Input";
import { Callout } from "./Callout";

afterEach(() => void delete document.ariaNotify);

test("a note that comes up while somebody types is read out, and one that was there already isn't", async () => {
  const read = (document.ariaNotify = vi.fn());
  function Form() {
    const [email, setEmail] = useState("");
    return (
      <form>
        <Callout>Guests hear from us at once.</Callout>
        <Input aria-label="Email" value={email} onChange={({ target }) => setEmail(target.value)} />
        {email && <Callout iconName="warning">They have a ticket already.</Callout>}
      </form>
    );
  }
  render(<Form />);
  await userEvent.type(screen.getByRole("textbox"), "nina");
  expect(read.mock.calls).toEqual([["They have a ticket already."]]);
});
