/*
 * Draws a page at /tasks, calls one of its functions as a slow write would once answered, and
 * checks where the router ends up. Each case runs twice: with the user still there, and with the
 * user gone to the orders first, where the late call must leave the address alone.
 */
import { act, render } from "@testing-library/react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { expect, test } from "vitest";
import { useGoOn } from "./useGoOn";
import { useOpened } from "./useOpened";
import { useOpenRecord } from "./useOpenRecord";
import { OVER_LIST } from "./useStepBack";

type Answered = (page: { goOn: ReturnType<typeof useGoOn>; close: () => void; forget: () => void }) => unknown;

test.each<[string, Answered, string]>([
  ["opens the new record", ({ goOn }) => goOn("/tasks/2"), "/tasks/2"],
  ["closes the record that it has deleted", ({ close }) => close(), "/tasks"],
  ["closes what lay over the list", ({ forget }) => forget(), "/tasks"],
])("a slow write %s, but only for who is still there", async (_what, answered, expected) => {
  const page = {} as Parameters<Answered>[0];
  function Tasks() {
    const [, setOpened] = useOpened<string>("note");
    Object.assign(page, { goOn: useGoOn(), close: useOpenRecord("task").close, forget: () => setOpened(undefined) });
    return null;
  }
  for (const [leaves, end] of [
    [false, expected],
    [true, "/orders?search=garcia"],
  ] as const) {
    // The router starts on the last of these two entries, so that one step back leads to the bare
    // /tasks.
    const router = createMemoryRouter([{ path: "/tasks", Component: Tasks }, { path: "*" }], {
      initialEntries: ["/tasks", { pathname: "/tasks", search: "?task=1", state: { ...OVER_LIST, note: "1" } }],
    });
    render(<RouterProvider router={router} />);
    // A copy, as a new render of Tasks puts newer functions into `page`: the late answer must act
    // with those from before the user left.
    const { ...then } = page;
    if (leaves) await act(() => router.navigate("/orders?search=garcia"));
    await act(async () => {
      await answered(then);
      await new Promise((done) => setTimeout(done, 5));
    });
    const { pathname, search } = router.state.location;
    expect(pathname + search).toBe(end);
  }
});
