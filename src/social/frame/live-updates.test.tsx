/*
 * Plays a brand's live counters into the cache by hand and counts how often a list is read in
 * answer. `Page` joins a query for the list with the bar, and both sit under a provider with
 * `enabled={false}`, so `count` is what puts numbers in the cache. The steps build on each other:
 * every expected number of reads includes those before it, so a step can't be moved or dropped
 * alone.
 */
import { focusManager, QueryClientProvider, useQuery } from "@tanstack/react-query";
import { act, render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { liveRevisionsQuery } from "./live-revisions";
import { LiveUpdatesBar } from "./LiveUpdatesBar";
import { SocialLiveProvider, useSocialLive } from "./SocialLiveProvider";

const PATH = "brand/10/social/work-items";

test("a list is read again when its counter moves, and once at the end of a pause", async () => {
  const read = vi.fn(() => "rows");
  function Page() {
    useQuery({ queryKey: keyOfPath(PATH), queryFn: read, staleTime: 0 });
    return <LiveUpdatesBar {...useSocialLive("work_item", PATH).bar} />;
  }
  const revisions = { activity: 1, inbox: 1, fans: 1, fan_matches: 1 };
  let answered = 7;
  // `answered` is looked up at the moment of the call, so a later assignment changes what the
  // server seems to say.
  vi.spyOn(apiClient, "get").mockImplementation(async () => {
    const data = { available: true, revisions: { ...revisions, work_item: answered } };
    return { data } as never;
  });
  const count = (work_item: number) =>
    act(async () => {
      const data = { available: true, revisions: { ...revisions, work_item } };
      queryClient.setQueryData(liveRevisionsQuery("10").queryKey, data);
    });
  // In the cache before the first render, so mounting costs one read and the step from 4 to 5 the
  // second.
  await count(4);
  render(
    <QueryClientProvider client={queryClient}>
      <SocialLiveProvider brandId="10" enabled={false}>
        <Page />
      </SocialLiveProvider>
    </QueryClientProvider>,
  );
  await waitFor(() => expect(read).toHaveBeenCalledTimes(1));
  await count(5);
  await waitFor(() => expect(read).toHaveBeenCalledTimes(2));

  await userEvent.click(screen.getByRole("button", { pressed: true }));
  expect(screen.getAllByRole("button")).toHaveLength(1);
  await count(7);
  await waitFor(() => expect(screen.getAllByRole("button")).toHaveLength(2));
  expect(read).toHaveBeenCalledTimes(2);
  // Whoever comes back to the tab finds the list as they left it.
  await act(async () => focusManager.onFocus());
  expect(read).toHaveBeenCalledTimes(2);
  const [toggle, showNew] = screen.getAllByRole("button");
  await userEvent.click(showNew!);
  await waitFor(() => expect(read).toHaveBeenCalledTimes(3));
  await count(8);
  // The count went to 8 during the pause, and ending the pause costs one read.
  await userEvent.click(toggle!);
  await waitFor(() => expect(read).toHaveBeenCalledTimes(4));

  // A change of the user's own isn't offered as something new.
  await userEvent.click(toggle!);
  // Set before `refresh`, so the server's answer and the next `count` agree on 9.
  answered = 9;
  await act(() => refresh({ path: PATH }));
  await count(9);
  expect(screen.getAllByRole("button")).toHaveLength(1);
});
