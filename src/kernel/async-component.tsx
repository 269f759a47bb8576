import { useEffect, useState, type ComponentType } from "react";

type Loaded<Props> = ComponentType<Props> | { default: ComponentType<Props> };

/** A component whose module loads when it first mounts. It shows nothing until then, and nothing if that fails. */
export function asyncComponent<Props extends object>(load: () => Promise<Loaded<Props>>): ComponentType<Props> {
  return function AsyncComponent(props: Props) {
    const [loaded, setLoaded] = useState<{ default: ComponentType<Props> }>();
    useEffect(() => {
      load().then(
        (module) => setLoaded("default" in module ? module : { default: module }),
        (failure: unknown) => console.warn("A part of the page could not be loaded:", failure),
      );
    }, []);
    return loaded ? <loaded.default {...props} /> : null;
  };
}
