import { use } from "react";
import { UNSAFE_DataRouterContext as RouterContext, useLocation, useNavigate } from "react-router";
import { useIsHere } from "./useGoOn";
import { useStepBack } from "./useStepBack";

/** A state for the record that is open over its list. It is part of the tab's history, so that Back closes it. */
export function useOpened<Opened>(name: string) {
  const { state } = useLocation();
  const router = use(RouterContext)?.router;
  const navigate = useNavigate();
  const stepBack = useStepBack();
  const isHere = useIsHere();
  const opened = state?.[name] as Opened | undefined;

  function setOpened(next: Opened | undefined): void {
    if (next === undefined) return opened === undefined ? undefined : stepBack();
    if (!isHere()) return;
    // What was just typed into the search may be in the address before it is drawn.
    const { search, hash } = router?.state.location ?? location;
    const how = { replace: opened !== undefined, preventScrollReset: true, state: { ...state, [name]: next } };
    void navigate({ search, hash }, how);
  }
  return [opened, setOpened] as const;
}
