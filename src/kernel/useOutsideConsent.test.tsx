/*
 * Checks both halves of the way through a consent page: leaving for the address that the server
 * gives, and reading the answer from the query on return. The small Connect component holds the
 * hook, and location.assign and window.open are replaced, so that no test really leaves its page.
 */
import { screen, waitFor } from "@testing-library/react";
import { StrictMode } from "react";
import { expect, test, vi } from "vitest";
import { shownToasts } from "@/kit/popups/toast";
import { showPiece } from "@/test/piece";
import { useOutsideConsent } from "./useOutsideConsent";

function Connect({ to = "https://ads.example/consent", onReturn = (_: object) => {} }) {
  const consent = useOutsideConsent({
    address: async () => to,
    failure: "The connection didn't start",
    returns: ["connected", "error"],
    onReturn,
  });
  return <button onClick={() => consent.leave()}>Connect</button>;
}

test("the answer is heard once and leaves the address", async () => {
  const onReturn = vi.fn();
  const page = (
    <StrictMode>
      <Connect onReturn={onReturn} />
    </StrictMode>
  );
  const { router } = await showPiece(page, { path: "/ads?tab=accounts&connected=meta" });
  await waitFor(() => expect(router.state.location.search).toBe("?tab=accounts"));
  // StrictMode runs the effect twice over the same query, and the hook remembers which query it
  // has heard. The absent `error` is left out of the answer, not passed as empty.
  expect(onReturn.mock.calls).toEqual([[{ connected: "meta" }]]);
});

test("an address that is no web page is never opened", async () => {
  const assign = vi.spyOn(location, "assign").mockImplementation(() => {});
  const { user } = await showPiece(<Connect to="javascript:steal()" />);
  await user.click(screen.getByText("Connect"));
  // The refused address throws an error without a message, so the caller's own text is shown.
  await waitFor(() => expect(JSON.stringify(shownToasts())).toContain("The connection didn't start"));
  expect(assign).not.toHaveBeenCalled();
});

test("the desktop application stays on its page, and says where to go on until its window comes back", async () => {
  vi.stubGlobal("desktop", { isDesktop: true });
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  const { user } = await showPiece(<Connect />);
  await user.click(screen.getByText("Connect"));
  const notice = () => shownToasts().find(({ kind }) => kind === "info")?.message;
  await waitFor(() => expect(notice()).toMatch("Continue in your browser"));
  expect(open.mock.lastCall?.[0]).toBe("https://ads.example/consent");
  // The listener runs during the dispatch, so the notice is gone by the next line without waiting.
  window.dispatchEvent(new Event("focus"));
  expect(notice()).toBeUndefined();
});
