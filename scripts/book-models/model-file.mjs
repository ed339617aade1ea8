// Writes a book's parts as a quantised glTF file, and has it checked.
import { Document, NodeIO } from '@gltf-transform/core'
import { KHRMaterialsUnlit, KHRMeshQuantization } from '@gltf-transform/extensions'
import { validateBytes } from 'gltf-validator'

/** `parts` are { node, material, mesh, picture?, metal?, blend? }, with meshes in the desk's frame. */
export async function modelFile(parts) {
  const document = new Document()
  const buffer = document.createBuffer()
  const scene = document.createScene('book3d')
  document.getRoot().setDefaultScene(scene)
  // Core glTF has no integer positions or normals, so a viewer that doesn't know this extension
  // must refuse the file.
  document.createExtension(KHRMeshQuantization).setRequired(true)
  const unlit = document.createExtension(KHRMaterialsUnlit)
  const accessor = (type, array, normalized = true) =>
    document.createAccessor().setType(type).setArray(array).setNormalized(normalized).setBuffer(buffer)
  // Rounded first, because a typed array would cut the fraction off: 0.5 * 127 = 63.5 is stored as
  // 64.
  const packed = (Kind, values, most) => Kind.from(values, (value) => Math.round(value * most))

  for (const { node, material: name, mesh, picture, metal, colour, blend } of parts) {
    const material = document.createMaterial(name).setAlphaMode(blend ? 'BLEND' : 'OPAQUE')
    if (colour) material.setBaseColorFactor([...colour, 1])
    // Metal is left for the viewer to light. Every other part shows its picture or colour as it
    // is.
    if (metal) material.setMetallicFactor(metal.metalness).setRoughnessFactor(metal.roughness)
    else material.setExtension('KHR_materials_unlit', unlit.createUnlit())
    if (picture)
      material.setBaseColorTexture(document.createTexture(name).setImage(picture.bytes).setMimeType(picture.type))

    const positions = toModelFrame(mesh.positions)
    // The farthest coordinate becomes 32767, and the node's scale brings it back: with a reach of
    // 10, 5 is stored as 16384 and read as about 5. One reach for all axes keeps the proportions.
    // It must be above 0.
    const reach = positions.reduce((most, value) => Math.max(most, Math.abs(value)), 0)
    // The index has 16 bits, so a mesh has to stay below 65536 vertices.
    const primitive = document
      .createPrimitive()
      .setMaterial(material)
      .setIndices(accessor('SCALAR', Uint16Array.from(mesh.index), false))
      .setAttribute('POSITION', accessor('VEC3', packed(Int16Array, positions, 32767 / reach)))
      .setAttribute('NORMAL', accessor('VEC3', packed(Int8Array, toModelFrame(mesh.normals), 127)))
    // Has to lie from 0 to 1: anything outside would wrap round in 16 bits.
    if (mesh.uvs) primitive.setAttribute('TEXCOORD_0', accessor('VEC2', packed(Uint16Array, mesh.uvs, 65535)))
    const shape = document.createMesh(node).addPrimitive(primitive)
    scene.addChild(document.createNode(node).setMesh(shape).setScale([reach, reach, reach]))
  }
  const bytes = await new NodeIO().registerExtensions([KHRMeshQuantization, KHRMaterialsUnlit]).writeBinary(document)
  const { issues } = await validateBytes(bytes)
  // Severity 0 is an error. Warnings and hints pass.
  const errors = issues.messages.filter(({ severity }) => severity === 0)
  if (errors.length > 0) throw new Error(`The model is not valid: ${JSON.stringify(errors.slice(0, 3))}`)
  return bytes
}

/** There y is up and z towards the viewer. */
const toModelFrame = (values) =>
  values.map((value, at) => (at % 3 === 0 ? value : at % 3 === 1 ? values[at + 1] : -values[at - 1]))
