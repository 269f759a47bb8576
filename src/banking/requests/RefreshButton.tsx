import { useIsFetching, type QueryKey } from "@tanstack/react-query";
import { RefreshCw } from "lucide-react";
import { Button } from "@/kit/actions/Button";
import { refreshBanking } from "./banking-reads";

/** Reads a list of the bank again, through the security check if need be. */
export function RefreshButton({ label, queryKey }: { label: string; queryKey: QueryKey }) {
  const isFetching = useIsFetching({ queryKey }) > 0;
  return (
    <Button
      variant="tertiary"
      size="icon"
      aria-label={label}
      startIcon={<RefreshCw size={16} className={isFetching ? "tw:animate-spin" : undefined} />}
      onClick={() => void refreshBanking(queryKey)}
    />
  );
}
