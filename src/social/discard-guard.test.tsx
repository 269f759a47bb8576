/*
 * Checks `useDiscardGuard` in a small editor that always has unsaved changes, inside a router that
 * keeps its history in memory. It covers a change of tab, closing by a button, and going back,
 * each answered through the guard's dialog where one is due.
 */
import { render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { createMemoryRouter, Link, RouterProvider } from "react-router";
import { beforeAll, expect, test, vi } from "vitest";
import { startTranslations } from "@/i18n/config";
import { useDiscardGuard } from "./useDiscardGuard";

beforeAll(() => startTranslations());

const closed = vi.fn();

function Editor() {
  // The guard is on from the start; `keepsOnSamePage` is what lets the link that changes only the
  // query through.
  const { guard, dialog } = useDiscardGuard(true, { keepsOnSamePage: true });
  return (
    <>
      <Link to="?tab=2">Other tab</Link>
      <button onClick={() => guard(closed)}>Close</button>
      {dialog}
    </>
  );
}

const click = async (name: string) => userEvent.click(await screen.findByRole("button", { name }));

test("leaving or closing asks first, another tab of the page doesn't, and a confirmed Back stays one", async () => {
  const routes = ["/before", "/editor", "/after"].map((path) => ({ path, element: path === "/editor" && <Editor /> }));
  // Starts in the middle, so that there is a page to go back to.
  const router = createMemoryRouter(routes, { initialEntries: ["/before", "/editor", "/after"], initialIndex: 1 });
  render(<RouterProvider router={router} />);
  await userEvent.click(await screen.findByText("Other tab"));
  await waitFor(() => expect(router.state.location.search).toBe("?tab=2"));

  await click("Close");
  await click("Keep editing");
  // Choosing to keep editing must not run the callback, not even late.
  expect(closed).not.toHaveBeenCalled();
  await click("Close");
  await click("Discard changes");
  expect(closed).toHaveBeenCalledOnce();

  // The tab link added an entry, so the history is now /before, /editor, /editor?tab=2, and two
  // steps back lead to /before.
  await router.navigate(-2);
  expect(router.state.location.pathname).toBe("/editor");
  await click("Discard changes");
  await waitFor(() => expect(router.state.location.pathname).toBe("/before"));
  // POP shows that the confirmed move went back through the history and wasn't replaced by a push
  // to the same address.
  expect(router.state.historyAction).toBe("POP");
});
