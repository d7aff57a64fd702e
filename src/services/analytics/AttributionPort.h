#pragma once

#include "engine/object/Ref.h"
#include "engine/system/Strings.h"

// The port to the service that tells where an installation came from. Events come also before it is started.
class AttributionPort {
public:
    using Values = NameMap<std::string>;

    // It is called on the main thread.
    class Receiver {
    public:
        virtual void OnConversionData(std::string_view json) = 0;
        virtual void OnConversionDataFailure(std::string_view error) = 0;
        virtual void OnAppOpenAttribution(std::string_view json) = 0;
        virtual void OnAppOpenAttributionFailure(std::string_view error) = 0;

    protected:
        ~Receiver() = default;
    };

    // Whoever implements the port puts itself here. Without one, nothing is reported.
    static inline Ref<AttributionPort> Current;

    virtual bool NeedsKey() const = 0;
    virtual std::string Version() const = 0;
    virtual void SetDebug(bool debug) = 0;
    // The key is a secret; the receiver may be null.
    virtual void InitializeWith(const std::string& devKey, Ref<Receiver> receiver) = 0;
    virtual void Start() = 0;
    virtual void SetCurrencyCode(std::string_view code) = 0;
    virtual void SendEvent(std::string_view name, const Values& values) = 0;
    virtual void WriteLog(std::string_view name, std::string_view text) = 0;

protected:
    ~AttributionPort() = default;
};
