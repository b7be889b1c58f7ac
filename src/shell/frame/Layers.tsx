import { useStore } from "zustand";
import type { PageFrame } from "../createPage";
import type { LayerPart, Page } from "../pagePart";
import { Notice } from "../ui";
import { useCode } from "./useCode";

/** The notices or overlays of all subjects, in the order of their parts. */
export function Layers({ layers, page }: { layers: readonly LayerPart[]; page: Page }) {
  return layers.map((layer) => <Layer key={layer.id} layer={layer} page={page} />);
}

function Layer({ layer, page }: { layer: LayerPart; page: Page }) {
  const properties = layer.useProps(page);
  return properties && <OpenLayer layer={layer} properties={properties} />;
}

function OpenLayer({ layer, properties }: { layer: LayerPart; properties: object }) {
  const { code: Component } = useCode(layer.load);
  if (Component) return <Component {...properties} />;
  if (!layer.loading) return null;
  return (
    <p className="pv-floating-status" role="status">
      {layer.loading}
    </p>
  );
}

/** What to say of services that can't start. The page keeps trying by itself. */
export function ServiceNotices({ failing }: Pick<PageFrame, "failing">) {
  const services = useStore(failing);
  const troubles = new Set(services.flatMap((service) => service.trouble ?? []));
  return [...troubles].map(({ title, message }) => (
    <Notice key={title} tone="warning">
      <div>
        <strong>{title}</strong>
        <p>{message}</p>
      </div>
    </Notice>
  ));
}
