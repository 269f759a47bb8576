import { MutationCache, QueryClient } from "@tanstack/react-query";
import { isPassingFailure } from "../api/failures";
import { askForAssistant } from "../desktop";

// Offline, a request fails and says so; left waiting, a change would be sent long after the user gave it up.
export const queryClient = new QueryClient({
  mutationCache: new MutationCache({ onMutate: askForAssistant }),
  defaultOptions: {
    queries: {
      staleTime: 30_000,
      networkMode: "always",
      refetchOnReconnect: true,
      retry: (failures, failure) => failures < 1 && isPassingFailure(failure),
    },
    mutations: { networkMode: "always" },
  },
});
