import { lazy, type ComponentType } from "react";
import { createBrowserRouter, type RouteObject } from "react-router";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { ErrorPage } from "@/kernel/frame/ErrorPage";
import { PreLoader } from "@/kernel/frame/PreLoader";
import type { AppRoute } from "@/kernel/frame/route";
import { withRouteVisibility } from "@/kernel/roles/withRouteVisibility";
import { withGuestOnly } from "@/kernel/session/withGuestOnly";
import { withSession } from "@/kernel/session/withSession";
import { RootLayout } from "./RootLayout";
import { routes } from "./route-table";

const guards: Record<NonNullable<AppRoute["for"]> | "members", (Page: ComponentType) => ComponentType> = {
  members: (Page) => withSession(Page),
  guests: (Page) => withGuestOnly(Page),
  everyone: (Page) => Page,
};

/** A visitor who is about to be sent to sign in doesn't fetch the page first: it loads when it is first drawn. */
async function loadPage({ page, right }: AppRoute): Promise<ComponentType> {
  return right && !getCookie(SESSION_COOKIE) ? lazy(async () => ({ default: await page() })) : page();
}

const toRouteObject = (route: AppRoute): RouteObject => ({
  path: route.path,
  handle: route,
  lazy: async () => ({ Component: guards[route.for ?? "members"](withRouteVisibility(await loadPage(route), route)) }),
});

/** Every page of an event stands in one container, which stays while they change. */
const eventPages: RouteObject = {
  lazy: async () => ({ Component: withSession((await import("@/events/container/EventContainer")).EventContainer) }),
  children: routes
    .filter((route) => route.path.startsWith("/event/"))
    .map((route) => ({
      ...toRouteObject(route),
      // The container has asked for the session already.
      lazy: async () => ({ Component: withRouteVisibility(await route.page(), route) }),
    })),
};

const otherPages = routes.filter((route) => !route.path.startsWith("/event/")).map(toRouteObject);

const notFound: RouteObject = {
  path: "*",
  lazy: async () => ({ Component: (await import("@/kernel/frame/NotFoundPage")).NotFoundPage }),
};

export const createRouter = () =>
  createBrowserRouter([
    {
      Component: RootLayout,
      HydrateFallback: PreLoader,
      ErrorBoundary: ErrorPage,
      // A page that fails leaves the frame standing.
      children: [{ ErrorBoundary: ErrorPage, children: [...otherPages, eventPages, notFound] }],
    },
  ]);
