/*
 * Loads the page settings through the desk's door, then shows the registration desk with the
 * walk-up card after it. The settings are asked for again each minute, so a desk that stays open
 * picks up changes to walk-up sales and to printing on check-in.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { readAnswer, record } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { LoadState } from "@/kit/status/LoadState";
import { WalkUp } from "../registration-setup";
import { RegistrationDesk } from "./RegistrationDesk";
import { deskClient, type DeskDoor } from "../transport/desk-door";
import { useRegistrationLabels } from "../useRegistrationLabels";
import { WalkUpsCard } from "../WalkUpsCard";

const RegistrationPage = record({ walkUp: WalkUp, printOnCheckIn: trueUnlessDenied });

/**
 * The door's path is part of the key, so desks with different paths don't share an answer.
 * `holdsSecret` is spread last, so its options win over those above it.
 */
const pageQuery = (door: DeskDoor) =>
  queryOptions({
    queryKey: keyOfPath(`${door.path}/registration/page`),
    queryFn: async () => readAnswer(RegistrationPage, await deskClient(door).get("registration/page")),
    refetchInterval: 60_000,
    ...holdsSecret,
  });

/** The registration desk by a link. */
export function RegistrationLinkBody({ door }: { door: DeskDoor }) {
  const { t } = useRegistrationLabels();
  return (
    <LoadState of={useQuery(pageQuery(door))} failedTitle={t("errors.loadTitle")}>
      {({ walkUp, printOnCheckIn }) => (
        <>
          <RegistrationDesk door={door} printsOnCheckIn={printOnCheckIn} />
          <WalkUpsCard walkUp={walkUp} />
        </>
      )}
    </LoadState>
  );
}
