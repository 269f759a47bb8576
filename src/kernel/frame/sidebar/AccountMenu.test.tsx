/*
 * Drives the account menu on whole screens to check that unsaved work is asked about before it is
 * lost. Each test first declines, checks that nothing changed, then repeats the choice and agrees.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../../local-api/seed.ts";

test("signing out asks first while something isn't saved, and leaves nothing of the page to the next person", async () => {
  const { store, user } = await openScreen("/event/101/details?search=mara");
  // The changed field is what makes the question appear; without an unsaved change the menu goes
  // on at once.
  await fill({ "Event Name": "Something else" });
  const signOut = async () => {
    await user.click(document.querySelector(".account-row")!);
    await user.click(await screen.findByRole("menuitem", { name: "Sign out" }));
  };
  await signOut();
  await press("Stay", await findDialog());
  expect(store.getState().auth.user).not.toBeNull();
  await signOut();
  await press("Sign out", await findDialog());
  // The sign-in address must carry "/" as its `next`, and not the event's path or its search for
  // "mara".
  await waitFor(() => expect(location.href).toMatch(/\/signin\?next=%2F$/));
  expect(store.getState().auth.user).toBeNull();
});

test("staff who view as a regular user are asked first while a reply isn't sent", async () => {
  const { user } = await openScreen("/brand/10/support-inbox/1", { as: USERS.platformStaff });
  await fill({ "Your reply": "Half a sen" });
  const viewAsUser = async () => {
    await user.click(document.querySelector(".account-row")!);
    await user.click(await screen.findByRole("menuitem", { name: "View as a regular user" }));
  };
  await viewAsUser();
  await press("Stay", await findDialog());
  // Staying must keep the half-written text as it was.
  expect(screen.getByLabelText<HTMLTextAreaElement>("Your reply").value).toBe("Half a sen");
  await viewAsUser();
  await press("View as a regular user", await findDialog());
  await screen.findByText("Viewing as a regular user");
  // The reply field is gone once the view has changed, which is why the question came first.
  expect(screen.queryByLabelText("Your reply")).toBeNull();
});
