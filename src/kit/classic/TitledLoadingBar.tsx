import { LoadingBar, type LoadingBarProps } from "../LoadingBar";

/** The small loading card of older screens. */
export function TitledLoadingBar(props: LoadingBarProps) {
  return <LoadingBar size="sm" {...props} />;
}
