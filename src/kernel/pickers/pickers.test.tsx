/*
 * Drives the pickers as a user would, by clicks and keys. The first test runs the bare select
 * against a small in-memory search, the second puts the event field into a form over the test
 * world's events.
 */
import { screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { Form } from "../form/Form";
import { EventField } from "./EventPicker";
import { SearchSelect, type OptionSource, type SearchOption } from "./SearchSelect";

const option = (name: string | RegExp) => screen.findByRole("option", { name });

test("pages load on demand, a failure can be tried again, and the choice outlasts another search", async () => {
  const venues = ["Arena", "Barn", "Cellar"].map((label) => ({ value: label.toLowerCase(), label }));
  // Two venues make a page: "" gives Arena and Barn with more to come (2 < 3), then Cellar from
  // offset 2.
  const search = vi.fn<OptionSource<SearchOption>["search"]>(async (text, { offset }) => {
    const found = venues.filter(({ label }) => label.includes(text));
    return { options: found.slice(offset, offset + 2), hasMore: offset + 2 < found.length };
  });
  function Venue() {
    const [id, setId] = useState("");
    return <SearchSelect source={{ key: ["venues"], search }} value={id} onChange={setId} />;
  }
  const { user } = await showPiece(<Venue />);
  // Nothing is searched until the menu opens.
  expect(search).not.toHaveBeenCalled();
  await user.click(screen.getByRole("combobox"));
  const more = await option("Load more");
  // Queued after the first page has arrived, so the failure strikes the second one.
  search.mockRejectedValueOnce(new Error());
  await user.click(more);
  await user.click(await option(/did not load/));
  await user.click(await option("Cellar"));

  await user.click(screen.getByRole("combobox"));
  // Enter follows before the search delay is over, when no venue is offered, so it must not
  // replace Cellar.
  await user.type(screen.getByRole("textbox"), "Bar{Enter}");
  expect(screen.getAllByRole("combobox")[0]!.textContent).toBe("Cellar");
  await option("Barn");
  // "Bar" matches Barn alone, and no row for more follows.
  expect(screen.getAllByRole("option")).toHaveLength(1);
});

test("the event field names a saved event, and finds another of the brand", async () => {
  const onChange = vi.fn();
  const { user, world } = await showPiece(
    <Form initialValues={{ eventId: "101" }} onSubmit={async () => {}}>
      {({ values }) => (
        <EventField name="eventId" label="Event" brandId="10" hint={`Holds ${values.eventId}`} onChange={onChange} />
      )}
    </Form>,
  );
  const nameOf = (id: string) => world.events.find(id)!.displayName!;
  await waitFor(() => expect(screen.getByRole("combobox").textContent).toContain(nameOf("101")));
  await user.click(screen.getByRole("combobox"));
  // Choosing the saved event again changes nothing, so `onChange` stays silent.
  await user.click(await option(new RegExp(nameOf("101"))));
  expect(onChange).not.toHaveBeenCalled();
  await user.click(screen.getByRole("combobox"));
  await user.type(screen.getByRole("textbox"), nameOf("102"));
  await user.click(await option(new RegExp(nameOf("102"))));
  await screen.findByText("Holds 102");
  // Exactly one call, with the id alone, shows that neither the lookup nor the repeated choice was
  // reported.
  expect(onChange).toHaveBeenCalledExactlyOnceWith("102");
});
