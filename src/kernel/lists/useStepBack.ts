import { use, useCallback } from "react";
import { UNSAFE_DataRouterContext as RouterContext, useLocation } from "react-router";
import { useGoOn, useIsHere } from "./useGoOn";

/** Leaves the page's entry in the tab's history, as Back does, unless the same press leads on to another page. */
export function useStepBack(): () => void {
  const router = use(RouterContext)?.router;
  const isHere = useIsHere();
  return useCallback(() => {
    if (!isHere()) return;
    const left = router?.state.location;
    setTimeout(() => {
      if (router?.state.location === left && router?.state.navigation.state === "idle") void router.navigate(-1);
    });
  }, [router, isHere]);
}

/** Opened with this state, a record with an address of its own knows that Back leads to its list. */
export const OVER_LIST = { isOverList: true };

/** Closes such a record: back to its list, or on to it for whoever came by a link. */
export function useCloseToList(): (list: string) => void {
  const { state } = useLocation();
  const stepBack = useStepBack();
  const goOn = useGoOn();
  return (list) => (state?.isOverList ? stepBack() : void goOn(list, { replace: true, preventScrollReset: true }));
}
