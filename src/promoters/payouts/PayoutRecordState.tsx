import { failureStatus } from "@/kernel/api/failures";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState, type Loadable, type LoadStateProps } from "@/kit/status/LoadState";
import { payoutErrorText } from "../commission/commission-failures";

const isRefused = ({ error }: Loadable<unknown>) => [403, 404].includes(failureStatus(error) ?? 0);

/** A refusal hides even the copy that the cache still holds. */
export const unlessRefused = <Data,>(query: Loadable<Data>): Data | undefined =>
  isRefused(query) ? undefined : query.data;

/** A drawer's record, or why it isn't there. */
export function PayoutRecordState<Data>(props: LoadStateProps<Data> & { failedTitle: string }) {
  if (isRefused(props.of))
    return <EmptyState title={props.failedTitle} description={payoutErrorText(props.of.error)} />;
  return <LoadState {...props} loading={<LoadingPanel rows={6} />} />;
}
