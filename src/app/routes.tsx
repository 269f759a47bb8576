import { lazy, type ComponentType } from "react";
import { createBrowserRouter, useLocation, type RouteObject } from "react-router";
import { loadTexts } from "@/i18n/config";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { ErrorPage } from "@/kernel/frame/ErrorPage";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import type { AppRoute } from "@/kernel/frame/route";
import { withRouteVisibility } from "@/kernel/roles/withRouteVisibility";
import { useSessionCheck } from "@/kernel/session/useSessionCheck";
import { withGuestOnly } from "@/kernel/session/withGuestOnly";
import { withSession } from "@/kernel/session/withSession";
import { groupBy } from "@/kit/values/group-by";
import { RootLayout } from "./RootLayout";
import { routeAt, routes } from "./route-table";

/** The pages of one event, brand or tour stand in its container, which stays while they change. */
const CONTAINERS = {
  event: async () => (await import("@/events/container/EventContainer")).EventContainer,
  brand: async () => (await import("@/kernel/frame/SectionContainer")).SectionContainer,
  tour: async () => (await import("@/brands/TourPage")).TourPage,
};

const containerNameOf = ({ path, right }: AppRoute) => (right && sectionOfPath(path)?.kind) || "";

function containerOf(route: AppRoute) {
  const name = containerNameOf(route);
  return name ? CONTAINERS[name] : undefined;
}

// Even a loaded module is imported only a task later, and the frame would be drawn once more in between, as "loading".
const arrived = new Map<AppRoute["page"], ComponentType>();

async function fetchCode(load: AppRoute["page"]): Promise<ComponentType> {
  const Component = arrived.get(load) ?? (await load());
  arrived.set(load, Component);
  return Component;
}

async function fetchPage({ page, frame, catalogues = [] }: AppRoute): Promise<ComponentType> {
  const [Page] = await Promise.all([fetchCode(page), loadTexts(catalogues), frame && fetchCode(frame)]);
  return Page;
}

const leadsToSignIn = ({ right }: AppRoute) => !!right && !getCookie(SESSION_COOKIE);

/** Fetches the code and texts of the page at an address before it is opened. */
export function prefetchPage(address: string): void {
  const route = routeAt(address);
  // A module that failed to load fails again until the page is loaded anew.
  if (!route || leadsToSignIn(route) || !navigator.onLine) return;
  const container = containerOf(route);
  void Promise.allSettled([fetchPage(route), container && fetchCode(container)]);
  if (route.leadsTo) prefetchPage(route.leadsTo(address));
}

async function guardedPage(route: AppRoute): Promise<ComponentType> {
  // A visitor who is about to be sent to sign in doesn't fetch the page first: it loads when it is first drawn.
  const Page = leadsToSignIn(route) ? lazy(async () => ({ default: await fetchPage(route) })) : await fetchPage(route);
  const Visible = withRouteVisibility(Page, route);
  if (route.for === "guests") return withGuestOnly(Visible);
  // A container has asked for the session already.
  return route.for === "everyone" || containerOf(route) ? Visible : withSession(Visible);
}

/** A page that fails leaves its frame standing. */
const ownFailure = { ErrorBoundary: ErrorPage };

/** The router draws nothing in place of code that doesn't arrive, and never asks for it again. */
const arriving = (load: () => Promise<ComponentType>) => async () => ({
  Component: await load().catch(() => askedForAtNextVisit(load)),
});

function askedForAtNextVisit(load: () => Promise<ComponentType>): ComponentType {
  let Page: ComponentType;
  let lastVisit = "";
  let isMissing = true;
  async function ask() {
    isMissing = false;
    return {
      default: await load().catch((failure: unknown) => {
        isMissing = true;
        throw failure;
      }),
    };
  }
  return function LatePage() {
    const { key } = useLocation();
    if (isMissing && key !== lastVisit) Page = lazy(ask);
    lastVisit = key;
    return <Page />;
  };
}

const toRoute = (route: AppRoute): RouteObject => ({
  ...ownFailure,
  path: route.path,
  handle: route,
  lazy: arriving(() => guardedPage(route)),
});

function inFrames(pages: AppRoute[]): RouteObject[] {
  const frames = [...new Set(pages.map(({ frame }) => frame))];
  return frames.flatMap((frame) => {
    const children = pages.filter((route) => route.frame === frame).map(toRoute);
    return frame ? { ...ownFailure, lazy: arriving(() => fetchCode(frame)), children } : children;
  });
}

const inContainers = (): RouteObject[] =>
  groupBy(routes, containerNameOf).flatMap(([, pages]) => {
    const children = inFrames(pages);
    const container = containerOf(pages[0]!);
    return container
      ? { ...ownFailure, lazy: arriving(async () => withSession(await fetchCode(container))), children }
      : children;
  });

const notFound: RouteObject = {
  ...ownFailure,
  path: "*",
  lazy: arriving(async () => {
    const { NotFoundPage } = await import("@/kernel/frame/NotFoundPage");
    function UnknownPage() {
      // It has no guard, and the menus around it go too when the user signs out in another tab.
      useSessionCheck();
      return <NotFoundPage />;
    }
    return UnknownPage;
  }),
};

export const createRouter = () =>
  createBrowserRouter([{ ...ownFailure, Component: RootLayout, children: [...inContainers(), notFound] }]);
