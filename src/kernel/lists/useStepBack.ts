import { use } from "react";
import { UNSAFE_DataRouterContext as RouterContext } from "react-router";

/** Leaves the page's entry in the tab's history, as Back does, unless the same press leads on to another page. */
export function useStepBack(): () => void {
  const router = use(RouterContext)?.router;
  return () => {
    const left = router?.state.location;
    setTimeout(() => {
      if (router?.state.location === left && router?.state.navigation.state === "idle") void router.navigate(-1);
    });
  };
}
