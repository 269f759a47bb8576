import { createContext, type ReactNode } from "react";

interface Loaded {
  query: {
    isFetching: boolean;
    dataUpdatedAt?: number;
    refetch: (options: { cancelRefetch: boolean }) => unknown;
  };
  /** What shows while it loads. */
  loading: ReactNode;
}

/** What the nearest `LoadState` shows, for who needs to know how old it is. Apart from it: the sign-in loads no data. */
export const LoadedContext = createContext<Loaded | undefined>(undefined);
