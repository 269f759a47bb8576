import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { Loadable } from "@/kit/status/LoadState";

interface Props {
  of: Pick<Loadable<unknown>, "isFetching" | "refetch">;
  message: string;
  retryLabel: string;
}

/** A section of the account page that couldn't load; the others go on. */
export function SectionFailure({ of: query, message, retryLabel }: Props) {
  return (
    <Callout iconName="error-circle" role="alert">
      {message}
      <Button variant="tertiary" size="sm" isLoading={query.isFetching} onClick={() => void query.refetch()}>
        {retryLabel}
      </Button>
    </Callout>
  );
}
