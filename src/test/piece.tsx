// For shared pieces, which have no address of their own: one of them against the local API, as the owner.
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { render } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { createStore } from "@/kernel/store/store";
import { USERS } from "../../local-api/seed.ts";
import { World } from "../../local-api/world.ts";
import { connectLocalApi } from "./network";
import { loadTexts } from "./texts";

const ownCache = () => new QueryClient({ defaultOptions: { queries: { retry: false } } });

/** A piece whose writes change what is cached needs the dashboard's own `cache`. */
export async function showPiece(
  piece: ReactNode,
  { world = new World(), path = "/", catalogues = [] as string[], cache = ownCache() } = {},
) {
  await loadTexts(catalogues);
  const network = connectLocalApi(world);
  setCookie(SESSION_COOKIE, world.sessions.create({ userId: USERS.owner.id, pendingTwoFactor: false }).id);
  const router = createMemoryRouter([{ path: "*", element: piece }], { initialEntries: [path] });
  const { unmount } = render(
    <Provider store={createStore()}>
      <QueryClientProvider client={cache}>
        <RouterProvider router={router} />
      </QueryClientProvider>
    </Provider>,
  );
  return { ...network, world, router, unmount, user: userEvent.setup({ delay: null }) };
}
