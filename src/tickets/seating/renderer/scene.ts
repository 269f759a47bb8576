import { Color, MathUtils, MOUSE, PerspectiveCamera, Scene, TOUCH, WebGLRenderer } from "three";
import { MapControls } from "three/addons/controls/MapControls.js";
import type { MapOptions } from "./seat-map-data";

const FIELD_OF_VIEW = 75;
const ZOOM_STEP = 0.1;
const LEAST_ZOOM = 0.5;

export const DEFAULT_OPTIONS = {
  range_x: 2000,
  range_y: 2000,
  center_x: 0,
  center_y: 0,
  seat_circle_radius: 14,
  minZoomDistance: 60,
};

export type MapScene = ReturnType<typeof setUpScene>;

/** A flat scene seen from above, which draws a frame only when asked to. Throws where there is no WebGL. */
export function setUpScene(container: HTMLElement, options: MapOptions & { width: number; height: number }) {
  const { width, height, range_x: rangeX, range_y: rangeY } = options;
  const canvas = document.createElement("canvas");
  // Without its buffer the drawing would be missing on paper.
  const context = canvas.getContext("webgl2", { antialias: true, preserveDrawingBuffer: true });
  if (!context) throw new Error("This browser has no WebGL.");
  const renderer = new WebGLRenderer({ canvas, context });
  renderer.setPixelRatio(devicePixelRatio);
  renderer.setSize(width, height);
  container.prepend(canvas);

  const scale = 1.5 * Math.min(width / rangeX, height / rangeY);
  const scene = Object.assign(new Scene(), { background: new Color(options.backgroundColor) });
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, width / height, 0.1, 10_000);
  camera.position.z = height;
  const controls = Object.assign(new MapControls(camera, canvas), {
    screenSpacePanning: true,
    enableRotate: false,
    zoomToCursor: true,
    minDistance: options.minZoomDistance,
    maxDistance: height,
  });

  /** The limits widen as the view closes in, or the map's edges would be out of reach. */
  function keepInLimits(): void {
    const seen = (camera.position.z * Math.tan(MathUtils.degToRad(FIELD_OF_VIEW / 2))) / camera.zoom;
    const limits = {
      x: Math.max((370 * width) / 900, (rangeX * scale) / 2 - seen * camera.aspect),
      y: Math.max((225 * width) / 900, (rangeY * scale) / 2 - seen),
    };
    for (const axis of ["x", "y"] as const)
      camera.position[axis] = controls.target[axis] = MathUtils.clamp(
        controls.target[axis],
        -limits[axis],
        limits[axis],
      );
    controls.target.z = 0;
  }

  let frame = 0;
  function startAnimation(): void {
    frame ||= requestAnimationFrame(() => {
      frame = 0;
      keepInLimits();
      renderer.render(scene, camera);
    });
  }
  function zoomBy(step: number): void {
    camera.zoom = Math.max(LEAST_ZOOM, camera.zoom + step);
    camera.updateProjectionMatrix();
    startAnimation();
  }
  controls.addEventListener("change", startAnimation);
  canvas.addEventListener("webglcontextrestored", startAnimation);

  return {
    canvas,
    scene,
    camera,
    scale,
    startAnimation,
    controlsZoomIn: () => zoomBy(ZOOM_STEP),
    controlsZoomOut: () => zoomBy(-ZOOM_STEP),
    /** The buttons' zoom stays. */
    controlsReset() {
      controls.zoom0 = camera.zoom;
      controls.reset();
    },
    /** While a drag selects, the right button and two fingers still move the map. */
    setInput({ isOn, dragSelects }: { isOn: boolean; dragSelects: boolean }) {
      controls.enabled = isOn;
      controls.mouseButtons = { LEFT: dragSelects ? null : MOUSE.PAN, MIDDLE: MOUSE.DOLLY, RIGHT: MOUSE.PAN };
      controls.touches = { ONE: dragSelects ? null : TOUCH.PAN, TWO: TOUCH.DOLLY_PAN };
    },
    /** A browser keeps only a few contexts, so this one is given back at once. */
    dispose() {
      cancelAnimationFrame(frame);
      frame = -1;
      controls.dispose();
      renderer.dispose();
      renderer.forceContextLoss();
      canvas.remove();
    },
  };
}
