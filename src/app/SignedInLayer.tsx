/*
 * Fetches a page's records early and draws the frame around the page, with `loadsEventsAt`
 * deciding in both places whether the event list is needed. The prefetch puts the list into
 * `queryClient`, and the layer then observes the same query, so it joins a request under way or
 * finds the answer in the cache. That works as long as the provider above hands out this same
 * client.
 */
import { useQuery } from "@tanstack/react-query";
import { Suspense, type ReactNode } from "react";
import { matchPath } from "react-router";
import { hasAgentAccess } from "@/assistant/agent-access";
import { WelcomeBackTrigger } from "@/home/welcome/welcome-back";
import { AfterDrawing } from "@/kernel/AfterDrawing";
import { queryClient } from "@/kernel/cache/query-client";
import { eventListQuery } from "@/kernel/events/event-list";
import { NavigationContext } from "@/kernel/frame/navigation/navigation";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import { useCurrentRoute, type AppRoute } from "@/kernel/frame/route";
import { SignedInFrame } from "@/kernel/frame/SignedInFrame";
import { selectHasTasks } from "@/kernel/frame/tasks/watched-tasks";
import type { SessionUser } from "@/kernel/session/session-user";
import { useAppSelector } from "@/kernel/store/store";
import { lazyPart } from "@/kit/lazy-part";
import { useMenus } from "./menus/useMenus";
import { prefetchSection } from "./menus/useSection";
import { routeAt } from "./route-table";
import { RecentEventViewTracker } from "./services/RecentEventViewTracker";

const AssistantEntry = lazyPart(async () => (await import("@/assistant/AssistantEntry")).AssistantEntry);
const TaskTracker = lazyPart(async () => (await import("@/kernel/frame/tasks/TaskTracker")).TaskTracker);

/**
 * A route without the option counts as one that needs the events, and so does an address without a
 * route.
 */
const loadsEventsAt = (route: AppRoute | undefined) => route?.options?.enableIncDataFetch ?? true;

/** Asks for the records that the frame and the page read at this address, ahead of their first drawing. */
export function prefetchRecords(path: string): void {
  const route = routeAt(path);
  prefetchSection(path);
  if (loadsEventsAt(route)) void queryClient.prefetchQuery(eventListQuery);
  // Without a route, or when its pattern doesn't match, `params` is an empty object.
  const { params = {} } = (route && matchPath(route.path, path)) ?? {};
  // Outside a section the id is an empty string. A failed prefetch is dropped here, so it doesn't
  // surface as an unhandled rejection.
  route?.prefetch?.(sectionOfPath(path)?.itemId ?? "", params).catch(() => {});
  // A route that leads elsewhere has the records of its destination fetched too. Such a chain has
  // to end at a route without `leadsTo`.
  if (route?.leadsTo) prefetchRecords(route.leadsTo(path));
}

/** The frame with this user's menus, and what runs for as long as they are signed in. */
export function SignedInLayer({ children }: { children: ReactNode }) {
  const user = useAppSelector((state) => state.auth.user);
  const hasTasks = useAppSelector(selectHasTasks);
  const loadsEvents = loadsEventsAt(useCurrentRoute());
  // The empty list keeps changes of the query from redrawing the whole layer; the call is there to
  // keep the list observed and loaded.
  useQuery({ ...eventListQuery, enabled: loadsEvents && !!user, notifyOnChangeProps: [] });

  if (!user) return null;
  // The assistant's key gives another user a new instance instead of the last one's state. Each
  // late part has its own `Suspense`, so waiting for it doesn't hide the frame.
  return (
    <Menus user={user}>
      <SignedInFrame>{children}</SignedInFrame>
      <AfterDrawing>
        <RecentEventViewTracker />
        <WelcomeBackTrigger />
      </AfterDrawing>
      <Suspense>{hasTasks && <TaskTracker />}</Suspense>
      <Suspense>{hasAgentAccess(user) && <AssistantEntry key={user.id} userId={user.id} />}</Suspense>
    </Menus>
  );
}

/**
 * A component of its own, because `useMenus` needs a user and a hook can't follow the early return
 * above.
 */
function Menus({ user, children }: { user: SessionUser; children: ReactNode }) {
  return <NavigationContext value={useMenus(user)}>{children}</NavigationContext>;
}
