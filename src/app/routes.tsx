import type { ComponentType } from "react";
import { createBrowserRouter, type RouteObject } from "react-router";
import { authRoutes } from "@/auth/routes";
import { eventRoutes } from "@/events/routes";
import { homeRoutes } from "@/home/routes";
import { ErrorPage } from "@/kernel/frame/ErrorPage";
import { PreLoader } from "@/kernel/frame/PreLoader";
import { ROUTE_ALIASES, type AppRoute } from "@/kernel/frame/route";
import { withRouteVisibility } from "@/kernel/roles/withRouteVisibility";
import { withGuestOnly } from "@/kernel/session/withGuestOnly";
import { withSession } from "@/kernel/session/withSession";
import { ticketRoutes } from "@/tickets/routes";
import { comingRoutes } from "./coming-routes";
import { RootLayout } from "./RootLayout";

const getTheAppRoute: AppRoute = {
  path: "/get-app",
  for: "everyone",
  options: { skipSessionFetch: true },
  page: async () => (await import("./GetTheAppPage")).GetTheAppPage,
};

// Every feature area adds the pages of its own `routes.ts` here.
const areaRoutes: AppRoute[] = [getTheAppRoute, ...authRoutes, ...homeRoutes, ...eventRoutes, ...ticketRoutes];

const aliasRoutes = Object.entries(ROUTE_ALIASES).flatMap(([older, current]) =>
  areaRoutes.some(({ path }) => path === older)
    ? []
    : areaRoutes.filter(({ path }) => path === current).map((route) => ({ ...route, path: older })),
);

export const routes: AppRoute[] = [...areaRoutes, ...aliasRoutes, ...comingRoutes(areaRoutes)];

const guards: Record<NonNullable<AppRoute["for"]>, (Page: ComponentType) => ComponentType> = {
  members: (Page) => withSession(Page),
  guests: (Page) => withGuestOnly(Page),
  everyone: (Page) => Page,
};

const toRouteObject = (route: AppRoute): RouteObject => ({
  path: route.path,
  handle: route,
  lazy: async () => ({ Component: guards[route.for ?? "members"](withRouteVisibility(await route.page(), route)) }),
});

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
      children: [{ ErrorBoundary: ErrorPage, children: [...routes.map(toRouteObject), notFound] }],
    },
  ]);
