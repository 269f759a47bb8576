import "./main.css";
import { QueryClientProvider } from "@tanstack/react-query";
import { useEffect, type ReactNode } from "react";
import { createBrowserRouter, matchRoutes, Outlet, RouterProvider, type RouteObject } from "react-router";
import { analyticsTokenRoutes } from "@/analytics/token-routes";
import { deskTokenRoutes } from "@/desks/token-routes";
import { peopleTokenRoutes } from "@/people/token-routes";
import { portalTokenRoutes } from "@/portals/token-routes";
import { siteTokenRoutes } from "@/site/token-routes";
import { travelTokenRoutes } from "@/travel/token-routes";
import { loadTexts } from "@/i18n/config";
import { dismissBootLoader } from "@/kernel/boot-loader";
import { queryClient } from "@/kernel/cache/query-client";
import { ErrorPage } from "@/kernel/frame/ErrorPage";
import { NotFoundPage } from "@/kernel/frame/NotFoundPage";
import type { AppRoute } from "@/kernel/frame/route";
import { isLinkPage } from "@/kernel/link-pages";
import { keepFocus } from "@/kit/browser/lasting-focus";
import { dropStrayClicks } from "@/kit/browser/stray-clicks";
import { arrivalOf } from "@/kit/lazy-part";
import { ToastRegion } from "@/kit/popups/ToastRegion";

dropStrayClicks();
keepFocus();

const tokenRoutes: AppRoute[] = [
  ...analyticsTokenRoutes,
  ...portalTokenRoutes,
  ...deskTokenRoutes,
  ...peopleTokenRoutes,
  ...siteTokenRoutes,
  ...travelTokenRoutes,
];

const pages = tokenRoutes.map(({ path, page, catalogues = [] }): RouteObject => ({
  path,
  async lazy() {
    // A newer version of the pages may no longer have the file: then the page says that it couldn't be shown.
    const [Component] = await arrivalOf(() => Promise.all([page(), loadTexts(catalogues)]), 5);
    return { Component };
  },
}));

function Layout() {
  useEffect(dismissBootLoader, []);
  return <Outlet />;
}

/** A link to any other page leads out of here: the dashboard starts at its address. */
function OtherPage() {
  const isOutside = !isLinkPage(location.pathname);
  useEffect(() => {
    if (isOutside) location.reload();
  }, [isOutside]);
  return isOutside ? null : <NotFoundPage />;
}

/**
 * The pages that a link opens, without the dashboard and whoever is signed in to it. The page and what it shows are
 * fetched from this call on.
 */
export function openTokenDoor(): ReactNode {
  const [match] =
    matchRoutes(
      tokenRoutes.map((route) => ({ path: route.path, handle: route })),
      location,
    ) ?? [];
  void match?.route.handle.prefetch?.(match.params.token ?? "", match.params);
  const router = createBrowserRouter([
    {
      Component: Layout,
      HydrateFallback: () => null,
      ErrorBoundary: ErrorPage,
      children: [...pages, { path: "*", Component: OtherPage }],
    },
  ]);
  return (
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
      <ToastRegion />
    </QueryClientProvider>
  );
}
