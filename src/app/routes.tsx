import type { ComponentType } from "react";
import { createBrowserRouter, type RouteObject } from "react-router";
import { authRoutes } from "@/auth/routes";
import { eventRoutes } from "@/events/routes";
import { homeRoutes } from "@/home/routes";
import { PageWrapper } from "@/kernel/frame/PageWrapper";
import { PreLoader } from "@/kernel/frame/PreLoader";
import type { AppRoute } from "@/kernel/frame/route";
import { withGuestOnly } from "@/kernel/session/withGuestOnly";
import { withSession } from "@/kernel/session/withSession";
import { ticketRoutes } from "@/tickets/routes";

// Every feature area adds the pages of its own `routes.ts` here.
const routes: AppRoute[] = [...authRoutes, ...homeRoutes, ...eventRoutes, ...ticketRoutes];

const guards: Record<NonNullable<AppRoute["for"]>, (Page: ComponentType) => ComponentType> = {
  members: (Page) => withSession(Page),
  guests: (Page) => withGuestOnly(Page),
  everyone: (Page) => Page,
};

const toRouteObject = (route: AppRoute): RouteObject => ({
  path: route.path,
  handle: route,
  lazy: async () => ({ Component: guards[route.for ?? "members"](await route.page()) }),
});

export const createRouter = () =>
  createBrowserRouter([
    {
      Component: PageWrapper,
      HydrateFallback: PreLoader,
      children: [
        ...routes.map(toRouteObject),
        { path: "*", lazy: async () => ({ Component: (await import("@/kernel/frame/NotFoundPage")).NotFoundPage }) },
      ],
    },
  ]);
