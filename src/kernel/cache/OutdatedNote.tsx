/*
 * Warns above data that is still shown although its last read failed or the connection is gone,
 * and offers to read it again.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { Loadable } from "@/kit/status/LoadState";
import { useIsOnline } from "./useIsOnline";

/** Says that what is shown from before couldn't be read again. */
export function OutdatedNote({ of: { data, isError, isFetching, refetch } }: { of: Loadable<unknown> }) {
  const { t } = useTranslation();
  const isOnline = useIsOnline();
  // Without data nothing can be outdated. Offline, the note appears even when no read has failed
  // yet.
  if (data === undefined || (isOnline && !isError)) return null;
  return (
    <Callout iconName="warning" className="tw:print:hidden">
      <p>{t("outdated")}</p>
      <Button size="sm" variant="tertiary" isLoading={isFetching && isOnline} onClick={() => void refetch()}>
        {t("tryAgain")}
      </Button>
    </Callout>
  );
}
