import type { UseQueryResult } from "@tanstack/react-query";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { titled } from "@/kit/values/sentences";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";

/** Says that a part of the page is missing, also while it is tried again. */
export function NotLoaded({ of: { data, isFetched, isFetching, refetch } }: { of: UseQueryResult }) {
  const { t } = useVolunteeringLabels();
  if (data || !isFetched) return null;
  return (
    <Callout role="alert" iconName="warning">
      {titled(t("errors.loadTitle"), t("errors.loadBody"))}
      <Button size="sm" variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
        {t("actions.retry")}
      </Button>
    </Callout>
  );
}
