import { QueryClientProvider } from "@tanstack/react-query";
import { Provider } from "react-redux";
import { RouterProvider } from "react-router";
import { queryClient } from "@/kernel/cache/query-client";
import { appStore } from "@/kernel/store/store";
import { createRouter } from "./routes";

const router = createRouter();

export const AppRoot = () => (
  <QueryClientProvider client={queryClient}>
    <Provider store={appStore}>
      <RouterProvider router={router} />
    </Provider>
  </QueryClientProvider>
);
