// Swaps the light that a book was baked in for the desk's, in the shader: a change of light is a change of three values.
import { type Material, Vector3, Vector4 } from 'three'
import { bakedDefaultLightSet, type LightSet } from '../../../core/book3d/light-sets.ts'

const BAKED = bakedDefaultLightSet()

const VERTEX = 'vRelNormal = transpose(inverse(mat3(modelMatrix))) * normal;'
const SHADE = `
varying vec3 vRelNormal;
uniform vec3 uRelL;
uniform vec3 uRelL0;
uniform vec4 uRelK;
float relShade(vec3 n, vec3 toLight, vec2 light) {
  return (light.x + light.y * max(0.0, dot(n, toLight))) / (light.x + light.y * max(0.05, toLight.z));
}
`
const FRAGMENT = `
vec3 relNormal = normalize(vRelNormal);
outgoingLight *= clamp(relShade(relNormal, uRelL, uRelK.xy) / max(0.001, relShade(relNormal, uRelL0, uRelK.zw)), 0.25, 1.6);
`

export class Relight {
  readonly uniforms = {
    uRelL: { value: new Vector3(...BAKED.key) },
    uRelL0: { value: new Vector3(...BAKED.key) },
    uRelK: { value: new Vector4(BAKED.ambE, BAKED.keyE, BAKED.ambE, BAKED.keyE) },
  }

  /** Null leaves every colour as it was baked. */
  set(light: LightSet | null): void {
    const { key, ambE, keyE } = light ?? BAKED
    this.uniforms.uRelL.value.set(...key)
    this.uniforms.uRelK.value.setX(ambE).setY(keyE)
  }

  /** For an unlit material, before it is first drawn. */
  patch(material: Material): void {
    material.customProgramCacheKey = () => 'qm-relight'
    material.onBeforeCompile = (shader) => {
      Object.assign(shader.uniforms, this.uniforms)
      const vertex = shader.vertexShader.replace('#include <begin_vertex>', `$&\n${VERTEX}`)
      shader.vertexShader = `varying vec3 vRelNormal;\n${vertex}`
      shader.fragmentShader = SHADE + shader.fragmentShader.replace('#include <opaque_fragment>', `${FRAGMENT}$&`)
    }
  }
}
