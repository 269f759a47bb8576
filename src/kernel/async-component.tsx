import { Suspense, type ComponentType } from "react";
import { lazyPart } from "@/kit/lazy-part";

/** A part whose code comes when it is first drawn. Nothing stands in its place until then. */
export function asyncComponent<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const Part = lazyPart(load);
  return (props: Props) => (
    <Suspense>
      <Part {...props} />
    </Suspense>
  );
}
