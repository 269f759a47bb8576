import { configure, screen, waitFor } from "@testing-library/react";
import { Suspense, type ReactNode } from "react";
import { afterEach, expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { useEvent } from "@/kernel/events/event-query";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";
import { NavigationContext, type Navigation } from "@/kernel/frame/navigation/navigation";
import { showPiece } from "@/test/piece";
import { fill, findDialog, press } from "@/test/screen";
import { USERS } from "../../local-api/seed.ts";
import { APPLICATION_LISTS } from "./list-views";

// The list's code is compiled while the first test waits for it.
configure({ asyncUtilTimeout: 20_000 });
afterEach(() => queryClient.clear());

function InEvent({ children }: { children: ReactNode }) {
  const { data } = useEvent("101");
  const viewer = { user: { id: USERS.owner.id }, event: { self: { id: USERS.owner.id, role: "owner" } } };
  return (
    data && (
      <NavigationContext value={{ viewer } as unknown as Navigation}>
        <OpenEventContext value={data}>
          <Suspense>{children}</Suspense>
        </OpenEventContext>
      </NavigationContext>
    )
  );
}

test.each([
  ["films", "Add film", "Title"],
  ["submissions", "Add submission", "Title"],
  ["jury", "Add jury member", "Name"],
])("a film festival's %s are kept", async (value, add, field) => {
  const { Content } = APPLICATION_LISTS.find((view) => view.value === value)!;
  const catalogues = ["eventManagement", "eventOps", "mobile"];
  await showPiece(
    <InEvent>
      <Content />
    </InEvent>,
    { catalogues, cache: queryClient },
  );
  await press(add);
  const dialog = await findDialog();
  await fill({ [field]: "The Salt Road" }, dialog);
  await press("Save", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  screen.getByText("The Salt Road");
});
